namespace Draskel.Simulation;

/// <summary>A slot's item falls to the ground.</summary>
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

/// <summary>An item was taken out of a slot.</summary>
[Signal]
public interface ISignalOnInventoryItemRemovedFromSlot
{
    void OnInventoryItemRemovedFromSlot(Frame frame, EntityHandle owner, InventoryItem inventoryItem, EquipmentSlotType slot);
}
