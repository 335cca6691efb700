namespace Draskel.Client;

/// The base of what shows one entity of the world. It stands on the template's root, beside the entity view.
public abstract class RaidObjectView : SessionCallbacks
{
    /// Longer than any line takes to agree. Nobody says that something was only guessed.
    protected const float SecondsToComeTrue = .6f;

    public EntityView EntityView => field ??= Node.Get<EntityView>()!;
    public EntityHandle Entity => EntityView.Entity;

    /// Only those events of a kind that are about this entity.
    protected void Hear<TEvent>(Func<TEvent, EntityHandle> about, Action<TEvent> handler, int order = 0) where TEvent : class =>
        EntityView.Hear(this, about, handler, order);

    /// Only what has truly happened, and once.
    protected void HearTrue<TEvent>(Func<TEvent, EntityHandle> about, Action<TEvent> handler) where TEvent : class =>
        EntityView.HearTrue(this, about, handler);

    protected override void OnDestroyed() => SimulationEvents.UnsubscribeAll(this);
}
