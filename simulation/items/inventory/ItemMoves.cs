namespace Draskel.Simulation;

/// An item is dragged to a cell: it goes there, joins an equal stack, changes places with another item, or stays.
public static class ItemMoves
{
    /// Whether anything would come of it, for whoever shows that ahead. `swapped`: what would change places with it, if anything does.
    public static bool CanMove(Frame frame, MoveInventoryItemCommand move, out InventoryItem swapped)
    {
        swapped = default;
        if (!frame.TryGet(move.SourceInventory, out Inventory source) || !frame.TryGet(move.TargetInventory, out Inventory target)) return false;
        var item = source.GetItem(frame, move.InstanceID);
        if (item.IsNull()) return false;
        var turned = item with { IsRotated = item.IsRotated != move.WantRotation };
        if (target.CanAddItem(frame, turned, move.EndX, move.EndY)) return true;
        var other = ItemAt(frame, target, move.EndX, move.EndY);
        if (other.IsNull() || other.InstanceID == item.InstanceID) return false;
        if (JoinsStack(frame, item, other)) return true;
        if (!CanSwap(frame, move.SourceInventory, move.TargetInventory, item, other)) return false;
        swapped = other;
        return true;
    }

    internal static void MoveItem(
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

        var other = ItemAt(frame, frame.Ref<Inventory>(target), endX, endY);
        if (!other.IsNull() && other.InstanceID != instanceID)
        {
            if (JoinsStack(frame, item, other))
            {
                Transfer(frame, source, target, item, other, other.Config.Find(frame)!.MaxStackSize);
                return;
            }

            if (TrySwap(frame, source, target, item, other)) return;
        }

        frame.Events.InventoryItemMovedFailed(frame.Ref<Inventory>(source), frame.Ref<Inventory>(target), instanceID, false);
        TellIfEmpty(frame, source);
    }

    internal static void TellIfEmpty(Frame frame, EntityHandle container)
    {
        if (frame.Has<Container>(container) && frame.Heap.List(frame.Ref<Inventory>(container).InventoryItems).Count == 0)
            frame.Events.ContainerEmpty(container);
    }

    private static InventoryItem ItemAt(Frame frame, in Inventory inventory, int x, int y) =>
        inventory.GetItemPointerAtPosition(frame, x, y) is var place and >= 0 ? frame.Heap.List(inventory.InventoryItems)[place] : default;

    private static bool JoinsStack(Frame frame, in InventoryItem item, in InventoryItem other) =>
        other.Config == item.Config && other.Config.Find(frame) is { MaxStackSize: >= 2 };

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
    private static bool CanSwap(Frame frame, EntityHandle source, EntityHandle target, in InventoryItem item, in InventoryItem other) =>
        frame.Ref<Inventory>(source).CanAddItem(frame, other, item.X, item.Y, item)
        && frame.Ref<Inventory>(target).CanAddItem(frame, item, other.X, other.Y, other)
        && !(source == target && InventoryHelper.DoPositionsOverlap(frame, item, other, other.X, other.Y, item.X, item.Y));

    private static bool TrySwap(Frame frame, EntityHandle source, EntityHandle target, InventoryItem item, InventoryItem other)
    {
        if (!CanSwap(frame, source, target, item, other)) return false;
        ref var from = ref frame.Ref<Inventory>(source);
        ref var to = ref frame.Ref<Inventory>(target);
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
