namespace Draskel.Client;

/// What the session answers. Where things lie can be seen from its frames; here is what it refuses.
public sealed partial class InventoryHandler
{
    const string Full = "Backpack is full";

    void HearSession()
    {
        SimulationEvents.Subscribe<EventInventoryItemMovedFailed>(this, failed =>
            TellRefusal(TileIn(failed.sourceInventory.Owner, failed.InstanceID), failed.targetInventory.Owner));
        SimulationEvents.Subscribe<EventInventoryItemEquippedFailed>(this, failed =>
            TellRefusal(TileIn(failed.sourceInventory.Owner, failed.InstanceID), failed.sourceInventory.Owner));
        SimulationEvents.Subscribe<EventInventoryItemUnequippedToInventoryFailed>(this, failed =>
            TellRefusal(_equipmentSlots.Find(slot => slot.SlotType == failed.slot)?.InventoryItemView, failed.targetInventory.Owner));

        // Somebody's hands are full: what was picked up meanwhile needs them.
        SimulationEvents.Subscribe<EventInventoryItemAdded>(this, added =>
        {
            if (SelectedInventoryItemView is not { Held: true } || !_inventoryViews.Exists(view => view.Shows(added.targetInventory.Owner))) return;
            if (_inventoryViews.Exists(view => view.Find(added.InventoryItem.InstanceID) != null)) return;
            foreach (var finger in Fingers.All)
                if (Grabs(finger)) Lift(finger);
        });
    }

    /// 1: a player's own backpack has no room left. 0: some other reason.
    public static int GetFailureReason(EntityHandle inventory) =>
        Q.IsRunning && Q.FP.TryGet(inventory, out Inventory grid) && Q.FP.Has<PlayerLink>(inventory) && grid.IsFull(Q.FP) ? 1 : 0;

    InventoryItemView? TileIn(EntityHandle owner, int instanceId) =>
        _inventoryViews.Find(view => view.Shows(owner))?.Find(instanceId);

    void TellRefusal(InventoryItemView? tile, EntityHandle full)
    {
        if (tile == null) return;
        Refuse(tile);
        if (GetFailureReason(full) == 1) UIManager.Toast(Full);
    }
}
