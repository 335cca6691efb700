namespace Draskel.Simulation;

/// <summary>A slot's item falls to the ground. Also raised, with <c>EquipmentSlotType.Weapon</c>, for an item that was in no slot, such as the gold of a dead
/// character.</summary>
[Signal]
public interface ISignalOnItemDroppedFromInventorySlot
{
    void OnItemDroppedFromInventorySlot(Frame frame, EntityHandle source, ref InventoryItem inventoryItem, EquipmentSlotType slot);
}

/// <summary>An item was put into a slot, wherever it came from.</summary>
[Signal]
public interface ISignalOnInventoryItemAddedToSlot
{
    void OnInventoryItemAddedToSlot(Frame frame, EntityHandle owner, InventoryItem inventoryItem, EquipmentSlotType slot);
}

/// <summary>An item was taken out of its slot, and out of the session.</summary>
[Signal]
public interface ISignalOnInventoryItemRemovedFromSlot
{
    void OnInventoryItemRemovedFromSlot(Frame frame, EntityHandle owner, InventoryItem inventoryItem, EquipmentSlotType slot);
}
