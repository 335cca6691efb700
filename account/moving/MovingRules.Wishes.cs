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
        from = PlaceAhead(item, from);
        if (from.Slot is { } worn)
        {
            if (target.Item is { } covered) return Unequip(worn, covered, item.IsRotated);
            if (target.Cell is not { } cell) return Refused;
            var isFree = cell.Grid?.GetItem(cell.Cell).IsNull() ?? true;
            return IsOnlyWeapon(worn) && isFree ? Refused with { Reason = NeedsWeapon } : Unequip(worn, cell, item.IsRotated);
        }

        if (target.Cell is not { } goal) return Refused;
        var isHome = goal.IsSameGrid(from) && goal.X == from.X && goal.Y == from.Y;
        return isHome && !isTurned ? None : Move(item, from, goal, isTurned);
    }

    /// <summary>Whether the session will probably accept the move. Use this only for previews: other players may change the answer.</summary>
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
        var (width, height) = item.IsRotated ? (config.SizeY, config.SizeX) : (config.SizeX, config.SizeY);
        Inventory inventory = default;
        if (grid.Grid == null)
        {
            if (!frame.TryGet(grid.Owner, out inventory)) return null;
            foreach (ref var other in frame.Heap.List(inventory.InventoryItems))
            {
                if (other.Config == item.Config && other.StackSize < config.MaxStackSize) return (grid.At(other.X, other.Y), false);
            }
        }

        using var cells = grid.Grid is { } own ? own.CreateInventoryItemGrid() : InventoryHelper.CreateInventoryItemGrid(frame, inventory);
        if (cells.TryFind(width, height, out var x, out var y)) return (grid.At(x, y), false);
        return width != height && cells.TryFind(height, width, out x, out y) ? (grid.At(x, y), true) : null;
    }

    /// <summary>Whether the item is about to leave the place where the player still sees it. Then another click on it is only impatient.</summary>
    private bool IsLeaving(in InventoryItem item, in ItemPlace from) => from.Grid == null && Find(item, from).IsNull();

    /// <summary>The place from which the next command has to take the item. If a pending command moves the item, the player still sees it elsewhere.</summary>
    private ItemPlace PlaceAhead(in InventoryItem item, in ItemPlace from)
    {
        if (from.Grid != null) return from;
        if (Find(item, from) is { StackSize: > 0 } here) return from.At(here.X, here.Y);
        foreach (var owner in frame.Each<Inventory>())
        {
            if (Find(item, ItemPlace.In(owner)) is { StackSize: > 0 } there) return ItemPlace.In(owner, there.X, there.Y);
        }

        return from;
    }

    /// <summary>The item as it will be in this place of the session. The empty item: it won't be there.</summary>
    private InventoryItem Find(in InventoryItem item, in ItemPlace place)
    {
        if (place.Slot is { } slot) return Worn(slot) is var worn && worn.InstanceId == item.InstanceId ? worn : default;
        return frame.TryGet(place.Owner, out Inventory grid) ? grid.GetItem(frame, item.InstanceId) : default;
    }
}
