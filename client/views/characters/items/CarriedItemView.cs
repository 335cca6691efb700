namespace Draskel.Client;

/// <summary>An item that a character, an enemy or a turret has with it. It has no entity: it hangs below its owner's view, and hears its owner's events.</summary>
public abstract class CarriedItemView : ItemView
{
    /// <summary>The character, enemy or turret that has the item. <c>None</c> in previews.</summary>
    public EntityHandle Owner => OwnerView?.Entity ?? EntityHandle.None;

    protected EntityView? OwnerView { get; private set; }
    protected Node OwnerNode => OwnerView?.Node ?? Node;

    /// <summary>The owner's node that smoke hides. Effects that would show where a hidden owner is hang below it.</summary>
    protected Node OwnerBody => OwnerNode.Get<PlayerView>()?.Stand ?? OwnerNode;
    protected bool IsLocal => Q.IsMe(Owner);

    /// <summary>Whether the owner is on the local player's team. Without a running game, items that players can own count as an ally's.</summary>
    protected bool IsAlly => GameManager.Instance?.IsInSameTeamAsLocal(Owner) ?? IsDroppable;

    protected override void OnStarted() => OwnerView = Node.InParents<EntityView>();

    protected override void OnDestroyed() => SimulationEvents.UnsubscribeAll(this);
}
