namespace Draskel.Accounts;

// Takes account of commands that the session hasn't run yet. Over a slow connection, the player gives the next order while he still sees the last item where it
// was.
public sealed partial class MovingRules
{
    /// <summary>Whether a pending command takes the item away from here. Then another click on it is only impatient.</summary>
    private bool IsLeaving(InventoryItem item, ItemPlace from) => PendingCommands.Any(command => command switch
    {
        MoveInventoryItemCommand move => move.InstanceId == item.InstanceId && move.SourceInventory != move.TargetInventory,
        DropInventoryItemCommand drop => drop.InstanceId == item.InstanceId,
        EquipInventoryItemCommand equip => equip.InstanceId == item.InstanceId || equip.SlotType == from.Slot,
        UnequipInventoryItemCommand unequip => unequip.SlotType == from.Slot,
        DropSlotInventoryItemCommand drop => drop.SlotType == from.Slot,
        _ => false,
    });

    /// <summary>Whether a pending command puts an item into the slot.</summary>
    private bool IsAwaiting(EquipmentSlotType slot) => PendingCommands.Any(command => Belongings.SlotOf(command) == slot);

    /// <summary>The place from which the next command has to take an item. A worn item that is about to be replaced will lie in the backpack. Commands about
    /// its slot would concern the new item.</summary>
    private ItemPlace PlaceAfterChange(ItemPlace from) =>
        PendingCommands.OfType<EquipInventoryItemCommand>().Any(equip => equip.SlotType == from.Slot) ? ItemPlace.In(player) : from;

    /// <summary>Items that pending commands bring into a grid of the session, as they will lie there. If two were sent to the same cells, the second one would
    /// send the first one back.</summary>
    private IEnumerable<InventoryItem> ComingTo(ItemPlace grid)
    {
        foreach (var command in PendingCommands)
        {
            var item = command switch
            {
                MoveInventoryItemCommand move when move.TargetInventory == grid.Owner && frame.TryGet(move.SourceInventory, out Inventory source) =>
                    Turned(Placed(source.GetItem(frame, move.InstanceId), grid.At(move.EndX, move.EndY)), move.WantRotation),
                UnequipInventoryItemCommand unequip when unequip.TargetInventory == grid.Owner =>
                    Turned(Placed(Worn(unequip.SlotType), grid.At(unequip.X, unequip.Y)), unequip.WantRotation),
                EquipInventoryItemCommand equip when grid.Owner == player => Replaced(equip),
                _ => default,
            };
            if (!item.IsNull()) yield return item;
        }

        static InventoryItem Turned(InventoryItem item, bool isTurned) => isTurned ? item.Turned() : item;
    }

    /// <summary>The worn item that makes room for another one, where it will lie in the backpack.</summary>
    private InventoryItem Replaced(EquipInventoryItemCommand equip)
    {
        var worn = Worn(equip.SlotType);
        if (worn.IsNull() || !frame.TryGet(player, out Inventory backpack)) return default;
        var next = backpack.GetItem(frame, equip.InstanceId);
        return backpack.CanAddItem(frame, worn, out var x, out var y, next) && x >= 0 ? worn with { X = (ushort)x, Y = (ushort)y } : default;
    }
}
