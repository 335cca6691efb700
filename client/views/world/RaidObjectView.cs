namespace Draskel.Client;

/// <summary>The base of views that show one entity of the world, such as an enemy, a box or a mine. It stands on the template's root, beside the entity
/// view.</summary>
public abstract class RaidObjectView : SessionCallbacks
{
    /// <summary>Seconds. How long a predicted state may take to be confirmed, on the slowest connection. After that, the prediction was wrong, and the view
    /// must end the state itself: no event does.</summary>
    protected const float SecondsToConfirm = .6f;

    public EntityView EntityView => field ??= Node.Get<EntityView>()!;
    public EntityHandle Entity => EntityView.Entity;

    /// <summary>Subscribes to the events of one kind that are about this entity.</summary>
    protected void Hear<TEvent>(Func<TEvent, EntityHandle> about, Action<TEvent> handler, int order = 0) where TEvent : class =>
        EntityView.Hear(this, about, handler, order);

    /// <summary>Like <c>Hear</c>, but the handler is called only once for each event, when it is confirmed.</summary>
    protected void HearTrue<TEvent>(Func<TEvent, EntityHandle> about, Action<TEvent> handler) where TEvent : class =>
        EntityView.HearTrue(this, about, handler);

    protected override void OnDestroyed() => SimulationEvents.UnsubscribeAll(this);
}
