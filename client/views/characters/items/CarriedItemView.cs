namespace Draskel.Client;

/// <summary>An item in use by its owner: a character, an enemy, a turret or a drone. The item has no entity. Its view hangs below its owner's view, and hears
/// its owner's events.</summary>
public abstract class CarriedItemView : ItemView
{
    /// <summary>The character, enemy, turret or drone that has the item. <c>None</c> in previews.</summary>
    public EntityHandle Owner => OwnerView?.Entity ?? EntityHandle.None;

    protected EntityView? OwnerView { get; private set; }
    protected Node OwnerNode => OwnerView?.Node ?? Node;

    /// <summary>The node for effects that would give away a hidden owner. For a player, it is the node that smoke hides, so that his effects vanish with him.
    /// For other owners, it is the root.</summary>
    protected Node OwnerBody => OwnerNode.Get<PlayerView>()?.Stand ?? OwnerNode;
    protected bool IsLocal => Q.IsMe(Owner);

    /// <summary>Whether the owner is on the local player's team. Without a running game, items that players can own count as an ally's.</summary>
    protected bool IsAlly => GameManager.Instance?.IsInSameTeamAsLocal(Owner) ?? IsDroppable;

    protected override void OnStarted() => OwnerView = Node.InParents<EntityView>();

    protected override void OnDestroyed() => SimulationEvents.UnsubscribeAll(this);
}
