namespace Draskel.Client;

/// Lets a part of a view hear the events that are about its entity, and no others.
public readonly struct OwnEvents(Component listener, EntityView view)
{
    public void Hear<TEvent>(Func<TEvent, EntityHandle> about, Action<TEvent> handler) where TEvent : class =>
        view.Hear(listener, about, handler);

    /// When its tick is true. The event may have been a wrong guess: the frame tells.
    public void HearVerified<TEvent>(Func<TEvent, EntityHandle> about, Action<Frame> handler) where TEvent : EventBase
    {
        var self = this;
        Hear(about, happened => self.WhenVerified(happened, handler));
    }

    /// The step must not read the event, which is used again by then.
    public void WhenVerified(EventBase happened, Action<Frame> step)
    {
        var owner = listener;
        Q.Game.WhenVerified(happened.Tick, verified =>
        {
            if (owner.Alive()) step(verified);
        });
    }
}
