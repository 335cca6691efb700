namespace Draskel.Simulation;

/// A slot's item falls to the ground.
[Signal]
public interface ISignalOnItemDroppedFromInventorySlot
{
    void OnItemDroppedFromInventorySlot(Frame frame, EntityHandle source, ref InventoryItem inventoryItem, EquipmentSlotType slot);
}

/// An item was put into a slot, wherever it came from.
[Signal]
public interface ISignalOnInventoryItemAddedToSlot
{
    void OnInventoryItemAddedToSlot(Frame frame, EntityHandle owner, InventoryItem inventoryItem, EquipmentSlotType slot);
}

/// An item was taken out of a slot.
[Signal]
public interface ISignalOnInventoryItemRemovedFromSlot
{
    void OnInventoryItemRemovedFromSlot(Frame frame, EntityHandle owner, InventoryItem inventoryItem, EquipmentSlotType slot);
}
