namespace Draskel.Client;

/// An item that somebody has with him. It has no entity: it hangs below the view of its owner, and hears what is told about him.
public abstract class CarriedItemView : ItemView
{
    /// None in previews.
    public EntityHandle Owner => OwnerView?.Entity ?? EntityHandle.None;

    protected EntityView? OwnerView { get; private set; }
    protected Node OwnerNode => OwnerView?.Node ?? Node;

    /// For what must not give the owner away in smoke.
    protected Node OwnerBody => OwnerNode.Get<PlayerView>()?.Stand ?? OwnerNode;
    protected bool IsLocal => Q.IsMe(Owner);

    /// Outside of the game, where there are no sides, what a player can own counts as a friend's.
    protected bool IsAlly => GameManager.Instance?.IsInSameTeamAsLocal(Owner) ?? IsDroppable;

    protected override void OnStarted() => OwnerView = Node.InParents<EntityView>();

    protected override void OnDestroyed() => SimulationEvents.UnsubscribeAll(this);
}
