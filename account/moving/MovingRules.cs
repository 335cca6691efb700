namespace Draskel.Accounts;

/// <summary>What has to happen when a player drops an item somewhere, double clicks it or sends it away.
/// <c>frame</c>: see <c>Belongings.FrameAhead</c>. <c>player</c> is his character there, and <c>skills</c> say which slots he may use.
/// Nothing changes here: see <c>Belongings.Execute</c>.</summary>
public sealed partial class MovingRules(RuleContext rules, Frame frame, EntityHandle player, UpgradeStats skills)
{
    private const string NeedsWeapon = "You must have a weapon equipped";

    private static readonly ItemMoveResult Refused = new(MoveKind.Refused), None = new(MoveKind.None);
    private static readonly ItemMoveResult NoRoom = Refused with { Reason = "No room for it" };
    private static readonly ItemMoveResult Full = Refused with { Reason = "There is no room for what you wear" };
    private static readonly ItemMoveResult Crowded = Refused with { Reason = "What you wear doesn't fit there. \"Equip\" finds it a place" };

    /// <summary>What the player wears on his way home from a raid: see <c>Belongings.Won</c>. Null: the session says what he wears.</summary>
    public LoadoutInfo? Won { get; init; }

    /// <summary>Whether the player is in a raid. Only there can he throw away equipped items.</summary>
    public bool IsInRaid { get; init; }

    /// <summary>The slot into which an item of this type goes by itself: the first free one that the player has unlocked, or else the first of its kind.</summary>
    public EquipmentSlotType? SlotFor(ItemType type, params IEnumerable<EquipmentSlotType> slots)
    {
        EquipmentSlotType[] all = [.. slots.Where(slot => Takes(slot, type)).Order()];
        foreach (var slot in all)
        {
            if (EquipmentSlots.IsUnlocked(skills, slot) && Worn(slot).IsNull()) return slot;
        }

        return all.Length == 0 ? null : all[0];
    }

    /// <summary>Moves an item from a grid into a slot. The item that was worn there goes to the place that has become free. If it doesn't fit there, the move
    /// is refused. <c>isAnywhere</c>: it may also go to any other place in that grid.</summary>
    public ItemMoveResult Equip(InventoryItem item, ItemPlace from, EquipmentSlotType slot, bool isAnywhere = false)
    {
        if (!Takes(slot, TypeOf(item))) return Refused;
        if (!EquipmentSlots.IsUnlocked(skills, slot)) return Refused with { Reason = "Learn this under Skills" };
        if (from.Grid is not { } grid) return new(MoveKind.Equipped) { Commands = [EquipFrom(PlaceAhead(item, from).Owner, item, slot)] };

        var worn = Worn(slot);
        if (worn.IsNull()) return new(MoveKind.Equipped) { Commands = [EquipNew(item, slot)], Out = [(grid, item)] };
        var old = Placed(worn, from);
        if (!grid.CanAddItem(worn, from.Cell, item))
        {
            if (FindPlace(worn, from) is not { } free) return Full;
            if (!isAnywhere) return Crowded;
            old = Placed(worn, free.Place) with { IsRotated = worn.IsRotated != free.IsTurned };
        }

        return new(MoveKind.Equipped) { Commands = [Remove(slot), EquipNew(item, slot)], Out = [(grid, item)], In = [(grid, old)] };
    }

    /// <summary>Moves an item into the first free slot of its kind. It replaces no other item.</summary>
    public ItemMoveResult EquipFree(InventoryItem item, ItemPlace from)
    {
        if (SlotFor(TypeOf(item), LoadoutSlot.All.Select(static known => known.Slot)) is { } slot)
            return Worn(slot).IsNull() ? Equip(item, from, slot) : Refused;
        rules.Complain("Item type not found");
        return None;
    }

    /// <summary>Moves an item from a slot into a grid. If an item of the same type lies there, it goes into the slot. <c>isRotated</c>: how the first item will
    /// lie in the grid.</summary>
    public ItemMoveResult Unequip(EquipmentSlotType slot, ItemPlace to, bool isRotated)
    {
        var worn = Worn(slot);
        var item = worn with { IsRotated = isRotated };
        if (item.IsNull() || !to.Takes(TypeOf(item))) return Refused;
        if (to.Grid is not { } grid)
        {
            var unequip = new UnequipInventoryItemCommand
            {
                Owner = player, SlotType = slot, TargetInventory = to.Owner, X = to.X, Y = to.Y,
                WantRotation = isRotated != worn.IsRotated,
            };
            return new(MoveKind.Unequipped) { Commands = [unequip] };
        }

        var other = grid.GetItem(to.Cell);
        var place = other.IsNull() ? to : to.At(other.X, other.Y);
        var freed = Placed(item, place);
        if (!grid.CanAddItem(item, place.Cell, other)) return Refused;
        if (other.IsNull()) return new(MoveKind.Unequipped) { Commands = [Remove(slot)], In = [(grid, freed)] };
        return TypeOf(other) != TypeOf(item) ? Refused : new(MoveKind.Equipped)
        {
            Commands = [Remove(slot), EquipNew(other, slot)], Out = [(grid, other)], In = [(grid, freed)],
        };
    }

    /// <summary>Moves an item from one grid to another, or within one. <c>isTurned</c>: the player has rotated it by a quarter while he dragged it. <c>item</c>
    /// is already rotated.</summary>
    public ItemMoveResult Move(InventoryItem item, ItemPlace from, ItemPlace to, bool isTurned)
    {
        if (rules.ConfigOf(item) is CoinConfig { DirectCollect: true } && from.Grid == null)
            return new(MoveKind.Moved) { Gold = item.StackSize, Commands = [RemoveFrom(from.Owner, item)] };
        if (!to.Takes(TypeOf(item))) return Refused;

        var moved = Placed(item, to) with { IsRotated = item.IsRotated };
        if (from.Grid is { } source) return to.Grid is { } target ? MoveAtHome(item, source, moved, target) : Hand(item, source, moved, to);
        if (to.Grid is { } grid)
        {
            return !grid.CanAddItem(item, to.Cell) ? Refused
                : new(MoveKind.Moved) { Commands = [RemoveFrom(from.Owner, item)], In = [(grid, moved)] };
        }

        var move = new MoveInventoryItemCommand
        {
            SourceInventory = from.Owner, TargetInventory = to.Owner, InstanceId = item.InstanceId, EndX = to.X, EndY = to.Y,
            WantRotation = isTurned,
        };
        return new(MoveKind.Moved) { Commands = [move] };
    }

    /// <summary>Drops an item on the ground.</summary>
    public ItemMoveResult Drop(InventoryItem item, ItemPlace from)
    {
        if (from.Grid is { } grid)
        {
            var drop = new DropNewInventoryItemCommand { Owner = player, InventoryItem = item };
            return new(MoveKind.Dropped) { Commands = [drop], Out = [(grid, item)] };
        }

        from = PlaceAhead(item, from);
        if (from.Slot is not { } slot)
        {
            var drop = new DropInventoryItemCommand { SourceInventory = from.Owner, InstanceId = item.InstanceId };
            return new(MoveKind.Dropped) { Commands = [drop] };
        }

        if (!IsInRaid) return Refused;
        return new(MoveKind.Dropped) { Commands = [new DropSlotInventoryItemCommand { Owner = player, SlotType = slot }] };
    }

    /// <summary>Upgrades an item by one level, where it lies. The caller takes the price.</summary>
    public ItemMoveResult Upgrade(InventoryItem item, ItemPlace from)
    {
        if (from.Grid is not { } grid)
        {
            // The session can only upgrade what the character wears or has in its backpack, not what lies in its pocket or in a box.
            return from.Owner != player ? Refused
                : new(MoveKind.Upgraded) { Commands = [new UpgradeInventoryItemCommand { Owner = player, InstanceId = item.InstanceId }] };
        }

        return new(MoveKind.Upgraded) { Out = [(grid, item)], In = [(grid, item.Improved())] };
    }

    /// <summary>Destroys an item. The caller pays the player for it. Clothes are worth nothing, and can't be had again.</summary>
    public ItemMoveResult Scrap(InventoryItem item, ItemPlace from)
    {
        if (TypeOf(item) == ItemType.Outfit) return Refused with { Reason = "You can't scrap clothes" };
        if (from.Grid is { } grid) return new(MoveKind.Scrapped) { Out = [(grid, item)] };
        if (from.Slot is not { } slot) return new(MoveKind.Scrapped) { Commands = [RemoveFrom(from.Owner, item)] };
        return slot == EquipmentSlotType.Weapon ? Refused with { Reason = "You can't scrap an equipped weapon" }
            : new(MoveKind.Scrapped) { Commands = [Remove(slot)] };
    }

    private static bool Takes(EquipmentSlotType slot, ItemType type) => LoadoutSlot.For(type).Any(known => known.Slot == slot);

    private static InventoryItem Placed(InventoryItem item, ItemPlace place) => item with { X = (ushort)place.X, Y = (ushort)place.Y };

    private static RemoveInventoryItemCommand RemoveFrom(EntityHandle owner, InventoryItem item) => new() { Owner = owner, InstanceId = item.InstanceId };

    private ItemType TypeOf(in InventoryItem item) => rules.ConfigOf(item)?.ItemType ?? ItemType.None;

    private InventoryItem Worn(EquipmentSlotType slot) => Won?[slot] ?? EquipmentSlots.ItemOf(frame, player, slot);

    private RemoveEquippedItemCommand Remove(EquipmentSlotType slot) => new() { Owner = player, SlotType = slot };

    private EquipInventoryItemCommand EquipFrom(EntityHandle source, InventoryItem item, EquipmentSlotType slot) =>
        new() { SourceInventory = source, Owner = player, InstanceId = item.InstanceId, SlotType = slot };

    /// <summary>Makes the command that puts an item from one of the player's own grids into a slot. A worn item lies in no grid, so it gets a position far
    /// outside of every grid.</summary>
    private EquipNewInventoryItemCommand EquipNew(InventoryItem item, EquipmentSlotType slot)
    {
        var type = TypeOf(item);
        return new() { Owner = player, SlotType = slot, InventoryItem = item with { X = (ushort)type, Y = (ushort)type, Type = type } };
    }

    /// <summary>Moves an item from the player's own grid into one of the session. Refused if the session's grid has no room at that position now.</summary>
    private ItemMoveResult Hand(InventoryItem item, ClientInventory source, InventoryItem moved, ItemPlace to)
    {
        if (!frame.TryGet(to.Owner, out Inventory target) || !target.CanAddItem(frame, moved, to.X, to.Y)) return Refused;
        var add = new AddNewInventoryItemCommand { Owner = to.Owner, InventoryItem = moved with { Type = TypeOf(item) }, X = to.X, Y = to.Y };
        return new(MoveKind.Moved) { Commands = [add], Out = [(source, item)] };
    }

    private static ItemMoveResult MoveAtHome(InventoryItem item, ClientInventory source, InventoryItem moved, ClientInventory target)
    {
        IntPair cell = new() { X = moved.X, Y = moved.Y }, old = new() { X = item.X, Y = item.Y };
        if (target.CanAddItem(item, cell)) return new(MoveKind.Moved) { Out = [(source, item)], In = [(target, moved)] };

        var other = target.GetItem(cell);
        if (other.IsNull() || other.InstanceId == item.InstanceId) return Refused;
        var back = other with { X = item.X, Y = item.Y };
        if (source == target && source.DoItemsOverlap(moved, back)) return Refused;
        return !target.CanAddItem(item, cell, other) || !source.CanAddItem(other, old, item) ? Refused
            : new(MoveKind.Swapped) { Out = [(source, item), (target, other)], In = [(target, moved), (source, back)] };
    }
}
