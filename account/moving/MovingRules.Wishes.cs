namespace Draskel.Accounts;

/// <summary>What lies under a dragged item when the player lets go of it. <c>Cell</c>: the place under the item's upper left corner. <c>Item</c>: the place of
/// the item under the player's finger.</summary>
public readonly record struct ItemDropLocation(EquipmentSlotType? Slot, ItemPlace? Cell, ItemPlace? Item)
{
    public bool IsNothing => Slot == null && Cell == null && Item == null;
}

public sealed partial class MovingRules
{
    /// <summary>Decides what happens to a dragged item when the player lets go of it. <c>isTurned</c>: he has rotated it by a quarter while he dragged it.
    /// <c>item</c> is already rotated.</summary>
    public ItemMoveResult Release(InventoryItem item, ItemPlace from, ItemDropLocation target, bool isTurned, bool canDrop)
    {
        if (target.IsNothing && canDrop) return Drop(item, from);
        if (target.Slot is { } slot) return from.Slot == null ? Equip(item, from, slot) : None;
        from = PlaceAfterChange(from);
        if (from.Slot is { } worn)
        {
            if (target.Item is { } covered) return Unequip(worn, covered, item.IsRotated);
            if (target.Cell is not { } cell) return Refused;
            var isFree = cell.Grid?.GetItem(cell.Cell).IsNull() ?? true;
            return IsOnlyWeapon(worn) && isFree ? Refused with { Reason = NeedsWeapon } : Unequip(worn, cell, item.IsRotated);
        }

        if (target.Cell is not { } goal) return Refused;
        var isHome = goal.IsSameGrid(from) && goal.X == item.X && goal.Y == item.Y;
        return isHome && !isTurned ? None : Move(item, from, goal, isTurned);
    }

    /// <summary>Whether the session will probably accept the move. Use this only for previews: commands that were sent before and aren't done yet may change
    /// the answer.</summary>
    public bool IsLikely(ItemMoveResult move) =>
        !move.IsRefused && (move.Commands is not [MoveInventoryItemCommand order] || ItemMoves.CanMove(frame, order));

    /// <summary>Moves an item to where it most likely belongs: from a grid into a slot, or else into another grid, and from a slot into a grid.
    /// <c>slots</c> and <c>grids</c> are those on the screen, in their order.</summary>
    public ItemMoveResult Transfer(InventoryItem item, ItemPlace from, IEnumerable<EquipmentSlotType> slots, IEnumerable<ItemPlace> grids)
    {
        if (IsLeaving(item, from)) return None;
        if (from.Slot is { } worn)
        {
            ItemPlace[] fitting = [.. grids.Where(grid => grid.Takes(TypeOf(item)))];
            foreach (var grid in fitting)
            {
                if (FindPlace(item, grid) is not { } free) continue;
                if (IsOnlyWeapon(worn)) return Refused with { Reason = NeedsWeapon };
                return Unequip(worn, free.Place, item.IsRotated != free.IsTurned);
            }

            return fitting.Length > 0 ? Full : Refused;
        }

        return SlotFor(TypeOf(item), slots) is { } slot ? Equip(item, from, slot, isAnywhere: true) : Send(item, from, grids);
    }

    /// <summary>Moves an item into another grid, and never into a slot.</summary>
    public ItemMoveResult Send(InventoryItem item, ItemPlace from, IEnumerable<ItemPlace> grids)
    {
        if (IsLeaving(item, from)) return None;
        var answer = Refused;
        foreach (var grid in grids)
        {
            if (grid.IsSameGrid(from) || !grid.Takes(TypeOf(item))) continue;
            answer = NoRoom;
            if (FindPlace(item, grid) is { } found)
                return Move(item with { IsRotated = item.IsRotated != found.IsTurned }, from, found.Place, found.IsTurned);
            if (rules.ConfigOf(item) is { DirectCollect: true }) return Move(item, from, grid, isTurned: false);
        }

        return answer;
    }

    /// <summary>Whether this is the weapon's slot. A player can exchange his weapon, but not put it away without another one.</summary>
    private static bool IsOnlyWeapon(EquipmentSlotType slot) => slot == EquipmentSlotType.Weapon;

    /// <summary>The first free place for the item as it lies now or, if there is none, for the rotated item. In the session's grids, a stack that has room for
    /// it comes before both.</summary>
    private (ItemPlace Place, bool IsTurned)? FindPlace(InventoryItem item, ItemPlace grid)
    {
        if (rules.ConfigOf(item) is not { } config) return null;
        var (width, height) = SizeOf(item);
        Inventory inventory = default;
        InventoryItem[] coming = [];
        if (grid.Grid == null)
        {
            if (!frame.TryGet(grid.Owner, out inventory)) return null;
            coming = [.. ComingTo(grid)];
            foreach (var other in (InventoryItem[])[.. frame.Heap.List(inventory.InventoryItems), .. coming])
            {
                if (other.Config == item.Config && other.StackSize < config.MaxStackSize) return (grid.At(other.X, other.Y), false);
            }
        }

        using var cells = grid.Grid is { } own ? own.CreateInventoryItemGrid() : InventoryHelper.CreateInventoryItemGrid(frame, inventory);
        foreach (var other in coming)
        {
            var (columns, rows) = SizeOf(other);
            if (cells.IsInside(other.X, other.Y, columns, rows)) cells.Lay(int.MaxValue, other.X, other.Y, columns, rows);
        }

        if (cells.TryFind(width, height, out var x, out var y)) return (grid.At(x, y), false);
        return width != height && cells.TryFind(height, width, out x, out y) ? (grid.At(x, y), true) : null;
    }

    private (int Width, int Height) SizeOf(in InventoryItem item)
    {
        var config = rules.ConfigOf(item)!;
        return item.IsRotated ? (config.SizeY, config.SizeX) : (config.SizeX, config.SizeY);
    }
}
