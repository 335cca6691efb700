/*
 * Decides what dragging an item to a cell of an inventory does, and carries it out. CanMove and
 * MoveItem both ask OutcomeOf, which changes nothing, so the answer in advance and the real move
 * follow the same rules. MoveItem then hands the item to Place, Transfer or Swap, or raises a
 * failure event. Items are handled as copies: a changed stack size, cell or rotation counts only
 * once the copy is written into a list or added again. Source and target may be the same
 * inventory.
 */
namespace Draskel.Simulation;

/// <summary>Moves an item that a player has dragged to a cell: it goes there, joins an equal stack, changes places with another item, or stays.</summary>
public static class ItemMoves
{
    private enum Outcome { Refused, Placed, Joined, Swapped }

    /// <summary>Whether the item can be moved like this. Clients show that in advance.</summary>
    public static bool CanMove(Frame frame, MoveInventoryItemCommand move)
    {
        if (!frame.Has<Inventory>(move.SourceInventory) || !frame.Has<Inventory>(move.TargetInventory)) return false;
        var item = frame.Ref<Inventory>(move.SourceInventory).GetItem(frame, move.InstanceId);
        return !item.IsNull() && OutcomeOf(frame, move, item, out _, out _) != Outcome.Refused;
    }

    /// <summary>
    /// Both entities must have an Inventory: unlike CanMove, this method doesn't check that. An
    /// item that the source doesn't hold ends it without an event.
    /// </summary>
    internal static void MoveItem(Frame frame, MoveInventoryItemCommand move)
    {
        var source = move.SourceInventory;
        var target = move.TargetInventory;
        var item = frame.Ref<Inventory>(source).GetItem(frame, move.InstanceId);
        if (item.IsNull()) return;

        switch (OutcomeOf(frame, move, item, out var turned, out var other))
        {
            case Outcome.Placed:
                Place(frame, source, target, turned, move.EndX, move.EndY);
                TellIfEmpty(frame, source);
                break;
            case Outcome.Joined:
                Transfer(frame, source, target, item, other);
                break;
            case Outcome.Swapped:
                Swap(frame, source, target, item, other);
                break;
            default:
                frame.Events.InventoryItemMovedFailed(frame.Ref<Inventory>(source), frame.Ref<Inventory>(target), move.InstanceId, false);
                TellIfEmpty(frame, source);
                break;
        }
    }

    /// <summary>What the move would do. <c>turned</c>: the item as it would lie. <c>other</c>: the item that begins at the wanted cell, if there is no room.</summary>
    private static Outcome OutcomeOf(
        Frame frame, MoveInventoryItemCommand move, in InventoryItem item, out InventoryItem turned, out InventoryItem other)
    {
        ref var target = ref frame.Ref<Inventory>(move.TargetInventory);
        // WantRotation asks for a turn relative to how the item lies now, not for a final state: a
        // rotated item with WantRotation true ends up unrotated.
        turned = item with { IsRotated = item.IsRotated != move.WantRotation };
        other = default;
        if (target.CanAddItem(frame, turned, move.EndX, move.EndY)) return Outcome.Placed;

        other = ItemAt(frame, target, move.EndX, move.EndY);
        // An item dropped on its own first cell, where it can't lie as wanted, would otherwise be
        // joined or swapped with itself.
        if (other.IsNull() || other.InstanceId == item.InstanceId) return Outcome.Refused;
        // This is tested before the swap, so two equal stackable items don't change places, even
        // if the other stack is full.
        if (other.Config == item.Config && other.Config.Find(frame) is { MaxStackSize: >= 2 }) return Outcome.Joined;
        // Within one inventory, CanSwap also refuses places that would overlap: a 1x1 item at
        // (0,0) and a 2x1 item at (1,0) would both cover (1,0) after the change.
        return CanSwap(frame, move.SourceInventory, move.TargetInventory, item, other) ? Outcome.Swapped : Outcome.Refused;
    }

    internal static void TellIfEmpty(Frame frame, EntityHandle container)
    {
        if (frame.Has<Container>(container) && frame.Heap.List(frame.Ref<Inventory>(container).InventoryItems).Count == 0)
            frame.Events.ContainerEmpty(container);
    }

    private static InventoryItem ItemAt(Frame frame, in Inventory inventory, int x, int y) =>
        inventory.GetItemPointerAtPosition(frame, x, y) is var place and >= 0 ? frame.Heap.List(inventory.InventoryItems)[place] : default;

    private static void Place(Frame frame, EntityHandle source, EntityHandle target, InventoryItem item, int x, int y)
    {
        (item.X, item.Y) = ((ushort)x, (ushort)y);
        // Removal comes first: within one inventory, the entry with the old cell has to go before
        // the same item is added with the new one.
        frame.Ref<Inventory>(source).RemoveItem(frame, item);
        frame.Ref<Inventory>(target).AddItem(frame, item);
        frame.Events.InventoryItemMoved(frame.Ref<Inventory>(source), frame.Ref<Inventory>(target), item.InstanceId, (ushort)x, (ushort)y);
    }

    private static void Transfer(Frame frame, EntityHandle source, EntityHandle target, InventoryItem item, InventoryItem other)
    {
        ref var from = ref frame.Ref<Inventory>(source);
        ref var to = ref frame.Ref<Inventory>(target);
        // Moves no more than the other stack has room for. With a maximum of 30, 25 in the other
        // stack and 10 in the item, 5 move and 5 stay. With 4 in the item, all 4 move and the item
        // is destroyed. A full stack takes 0.
        var moved = (ushort)Math.Clamp(other.Config.Find(frame)!.MaxStackSize - other.StackSize, 0, item.StackSize);
        other.StackSize += moved;
        item.StackSize -= moved;

        if (item.StackSize == 0)
        {
            frame.Heap.List(to.InventoryItems)[to.PlaceOf(frame, other.InstanceId)] = other;
            frame.Events.InventoryItemStackTransferred(to, item.InstanceId, other.X, other.Y, moved);
            from.RemoveItem(frame, item);
            frame.Events.InventoryItemDestroyed(from, item.InstanceId);
            return;
        }

        // Both stacks go back to the cells they had, with their new sizes. The wanted rotation
        // isn't applied, since MoveItem passes the item as it lay, not the turned one.
        from.RemoveItem(frame, item);
        to.RemoveItem(frame, other);
        from.AddItem(frame, item);
        to.AddItem(frame, other);
        frame.Events.InventoryItemMoved(from, from, item.InstanceId, item.X, item.Y);
        frame.Events.InventoryItemMoved(to, to, other.InstanceId, other.X, other.Y);
        frame.Events.InventoryItemStackTransferred(to, item.InstanceId, other.X, other.Y, moved);
    }

    /// <summary>Whether the two items fit into each other's places, turned as they are now. <c>WantRotation</c> doesn't count.</summary>
    private static bool CanSwap(Frame frame, EntityHandle source, EntityHandle target, in InventoryItem item, in InventoryItem other) =>
        frame.Ref<Inventory>(source).CanAddItem(frame, other, item.X, item.Y, item)
        && frame.Ref<Inventory>(target).CanAddItem(frame, item, other.X, other.Y, other)
        && !(source == target && InventoryHelper.DoPositionsOverlap(frame, item, other, other.X, other.Y, item.X, item.Y));

    private static void Swap(Frame frame, EntityHandle source, EntityHandle target, InventoryItem item, InventoryItem other)
    {
        ref var from = ref frame.Ref<Inventory>(source);
        ref var to = ref frame.Ref<Inventory>(target);
        (item.X, item.Y, other.X, other.Y) = (other.X, other.Y, item.X, item.Y);
        if (source == target)
        {
            // Within one grid, both items keep their indices in the list.
            var items = frame.Heap.List(from.InventoryItems);
            items[from.PlaceOf(frame, item.InstanceId)] = item;
            items[from.PlaceOf(frame, other.InstanceId)] = other;
        }
        else
        {
            // Both items leave before either enters, so that neither finds the other still lying
            // on its new cells.
            from.RemoveItem(frame, item);
            to.RemoveItem(frame, other);
            from.AddItem(frame, other);
            to.AddItem(frame, item);
        }

        frame.Events.InventoryItemSwapped(from, to, item.InstanceId, item.X, item.Y);
    }
}
