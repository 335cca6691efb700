namespace Draskel.Client;

/// <summary>Lets a part of a view hear the events that are about its entity, and no others.</summary>
public readonly struct EntityEvents(Component listener, EntityView view)
{
    public void Hear<TEvent>(Func<TEvent, EntityHandle> about, Action<TEvent> handler) where TEvent : class =>
        view.Hear(listener, about, handler);

    /// <summary>For handlers that do what can't be taken back. They are called once for each event, when it is confirmed.</summary>
    public void HearTrue<TEvent>(Func<TEvent, EntityHandle> about, Action<TEvent> handler) where TEvent : class =>
        view.HearTrue(listener, about, handler);
}
