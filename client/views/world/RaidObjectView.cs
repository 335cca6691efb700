namespace Draskel.Client;

/// <summary>The base of what shows one entity of the world. It stands on the template's root, beside the entity view.</summary>
public abstract class RaidObjectView : SessionCallbacks
{
    /// <summary>How long a predicted state may wait for its confirmation, on the slowest connection. After that it was wrong, and the view ends it: no event does.</summary>
    protected const float SecondsToConfirm = .6f;

    public EntityView EntityView => field ??= Node.Get<EntityView>()!;
    public EntityHandle Entity => EntityView.Entity;

    /// <summary>Subscribes to the events of one kind that are about this entity.</summary>
    protected void Hear<TEvent>(Func<TEvent, EntityHandle> about, Action<TEvent> handler, int order = 0) where TEvent : class =>
        EntityView.Hear(this, about, handler, order);

    /// <summary>Like <c>Hear</c>, but each event comes once, and only when it is true.</summary>
    protected void HearTrue<TEvent>(Func<TEvent, EntityHandle> about, Action<TEvent> handler) where TEvent : class =>
        EntityView.HearTrue(this, about, handler);

    protected override void OnDestroyed() => SimulationEvents.UnsubscribeAll(this);
}
