namespace Draskel.Client;

// Listens to the session's events: refused moves, joined stacks and items that came in. Where items lie is read from its frames.
public sealed partial class InventoryHandler
{
    private const float Flight = .3f, Shrinking = .05f;

    private void SubscribeToSession()
    {
        SimulationEvents.Subscribe<EventInventoryItemMovedFailed>(this, failed =>
            ShowRefusal(TileIn(failed.SourceInventory.Owner, failed.InstanceId), failed.TargetInventory.Owner));
        SimulationEvents.Subscribe<EventInventoryItemEquippedFailed>(this, failed =>
            ShowRefusal(TileIn(failed.SourceInventory.Owner, failed.InstanceId), failed.SourceInventory.Owner));
        SimulationEvents.Subscribe<EventInventoryItemUnequippedToInventoryFailed>(this, failed =>
        {
            // The event names a slot but not its owner. The slot is the local player's if the item was meant for a grid that he sees.
            if (_inventoryViews.Exists(view => view.Shows(failed.TargetInventory.Owner)))
                ShowRefusal(_equipmentSlots.Find(slot => slot.SlotType == failed.Slot)?.InventoryItemView, failed.TargetInventory.Owner);
        });

        SimulationEvents.Subscribe<EventInventoryItemStackTransferred>(this, joined =>
        {
            var onto = _inventoryViews.Find(view => view.Shows(joined.TargetInventory.Owner))?.TileAt(joined.EndX, joined.EndY);
            var from = _inventoryViews.ConvertAll(view => view.Find(joined.SourceInstanceId)).Find(static tile => tile != null);
            if (onto != null && from != null) DisplayStackTransfer(from, onto, joined.StackSize);
        });

        // Lets go of the held item if the player picks up another one. An item that he has taken off comes from a slot. On a slow connection, it may reach the
        // backpack only when he holds the next one.
        SimulationEvents.Subscribe<EventInventoryItemAdded>(this, added =>
        {
            if (SelectedInventoryItemView is not { Held: true }) return;
            if (!_inventoryViews.Exists(view => view.Shows(added.TargetInventory.Owner))) return;
            if (_inventoryViews.Exists(Shows) || _equipmentSlots.Exists(Shows)) return;
            foreach (var finger in Fingers.All)
                if (Grabs(finger)) Lift(finger);

            bool Shows(ItemHolderView view) => view.Find(added.InventoryItem.InstanceId) != null;
        });
    }

    /// <summary>Lets <c>count</c> items fly over to the stack that they have joined.</summary>
    private static void DisplayStackTransfer(InventoryItemView from, InventoryItemView onto, int count)
    {
        var flying = new UiRect("Flying", At.Size(from.Rectangle.Size.X, from.Rectangle.Size.Y))
        {
            new ItemTile { Look = from.Look with { Count = count }, HitTarget = false, TakesRing = false },
            new Canvas { OverrideSorting = true, SortingOrder = SortingOrders.HeldTile, TakesHits = false, Clipped = false },
        };
        (from.Node.InParents<UIScreen>()?.Node ?? from.Node.Parent!).Add(flying);
        flying.Position = from.Rectangle.Position;
        flying.Scale(0, Shrinking).Delay(Flight - Shrinking);
        flying.Move(onto.Rectangle.Position, Flight).OnComplete(() =>
        {
            flying.Destroy();
            if (onto.Alive()) onto.Node.Punch(.1f, .2f, 10, 1);
        });
        Vibrations.Success();
    }

    private InventoryItemView? TileIn(EntityHandle owner, int instanceId) =>
        _inventoryViews.Find(view => view.Shows(owner))?.Find(instanceId);

    private void ShowRefusal(InventoryItemView? tile, EntityHandle goal)
    {
        if (tile == null) return;
        Refuse(tile);
        if (!Q.IsRunning || !Q.FP.TryGet(goal, out Inventory backpack) || !Q.FP.Has<PlayerLink>(goal)) return;
        if (!backpack.HasRoomFor(Q.FP, tile.InventoryItem)) UIManager.Toast("No room for it");
    }
}
