namespace Draskel.Simulation;

/// An item is dragged to a cell: it goes there, joins an equal stack, changes places with another item, or stays.
internal static class ItemMoves
{
    public static void MoveItem(
        Frame frame, EntityHandle source, EntityHandle target, int instanceID, int endX, int endY, bool wantRotation)
    {
        var item = frame.Ref<Inventory>(source).GetItem(frame, instanceID);
        if (item.IsNull()) return;

        var turned = item;
        turned.IsRotated = item.IsRotated != wantRotation;
        if (TryPlace(frame, source, target, turned, endX, endY))
        {
            TellIfEmpty(frame, source);
            return;
        }

        ref var goal = ref frame.Ref<Inventory>(target);
        var place = goal.GetItemPointerAtPosition(frame, endX, endY);
        var other = place < 0 ? default : frame.Heap.List(goal.InventoryItems)[place];
        if (!other.IsNull() && other.InstanceID != instanceID)
        {
            if (other.Config == item.Config && other.Config.Find(frame) is { MaxStackSize: >= 2 } config)
            {
                Transfer(frame, source, target, item, other, config.MaxStackSize);
                return;
            }

            if (TrySwap(frame, source, target, item, other)) return;
        }

        frame.Events.InventoryItemMovedFailed(frame.Ref<Inventory>(source), frame.Ref<Inventory>(target), instanceID, false);
        TellIfEmpty(frame, source);
    }

    public static void TellIfEmpty(Frame frame, EntityHandle container)
    {
        if (frame.Has<Container>(container) && frame.Heap.List(frame.Ref<Inventory>(container).InventoryItems).Count == 0)
            frame.Events.ContainerEmpty(container);
    }

    private static bool TryPlace(Frame frame, EntityHandle source, EntityHandle target, InventoryItem item, int x, int y)
    {
        if (!frame.Ref<Inventory>(target).CanAddItem(frame, item, x, y)) return false;

        (item.X, item.Y) = ((ushort)x, (ushort)y);
        frame.Ref<Inventory>(source).RemoveItem(frame, item);
        frame.Ref<Inventory>(target).AddItem(frame, item);
        frame.Events.InventoryItemMoved(frame.Ref<Inventory>(source), frame.Ref<Inventory>(target), item.InstanceID, (ushort)x, (ushort)y);
        return true;
    }

    private static void Transfer(
        Frame frame, EntityHandle source, EntityHandle target, InventoryItem item, InventoryItem other, int maxStackSize)
    {
        ref var from = ref frame.Ref<Inventory>(source);
        ref var to = ref frame.Ref<Inventory>(target);
        var moved = (ushort)Math.Clamp(maxStackSize - other.StackSize, 0, item.StackSize);
        other.StackSize += moved;
        item.StackSize -= moved;

        if (item.StackSize == 0)
        {
            frame.Heap.List(to.InventoryItems)[to.PlaceOf(frame, other.InstanceID)] = other;
            frame.Events.InventoryItemStackTransferred(to, item.InstanceID, other.X, other.Y, moved);
            from.RemoveItem(frame, item);
            frame.Events.InventoryItemDestroyed(from, item.InstanceID);
            return;
        }

        from.RemoveItem(frame, item);
        to.RemoveItem(frame, other);
        from.AddItem(frame, item);
        to.AddItem(frame, other);
        frame.Events.InventoryItemMoved(from, from, item.InstanceID, item.X, item.Y);
        frame.Events.InventoryItemMoved(to, to, other.InstanceID, other.X, other.Y);
        frame.Events.InventoryItemStackTransferred(to, item.InstanceID, other.X, other.Y, moved);
        TellIfEmpty(frame, source);
    }

    /// As both lie: the wish to turn plays no part.
    private static bool TrySwap(Frame frame, EntityHandle source, EntityHandle target, InventoryItem item, InventoryItem other)
    {
        ref var from = ref frame.Ref<Inventory>(source);
        ref var to = ref frame.Ref<Inventory>(target);
        if (!from.CanAddItem(frame, other, item.X, item.Y, item) || !to.CanAddItem(frame, item, other.X, other.Y, other)) return false;
        if (source == target && InventoryHelper.DoPositionsOverlap(frame, item, other, other.X, other.Y, item.X, item.Y)) return false;

        (item.X, item.Y, other.X, other.Y) = (other.X, other.Y, item.X, item.Y);
        if (source == target)
        {
            // Both keep their places in the list.
            var items = frame.Heap.List(from.InventoryItems);
            items[from.PlaceOf(frame, item.InstanceID)] = item;
            items[from.PlaceOf(frame, other.InstanceID)] = other;
        }
        else
        {
            from.RemoveItem(frame, item);
            to.RemoveItem(frame, other);
            from.AddItem(frame, other);
            to.AddItem(frame, item);
        }

        frame.Events.InventoryItemSwapped(from, to, item.InstanceID, item.X, item.Y);
        return true;
    }
}
