namespace Draskel.Simulation;

/// A slot's item fell to the ground.
[Event(105)] public partial class EventInventoryItemDroppedFromSlot { public EntityHandle Owner; public EquipmentSlotType slot; }

/// An item of a grid was put on.
[Event(106)]
public partial class EventInventoryItemEquipped
{
    public Inventory sourceInventory;
    public int InstanceID;
    public EquipmentSlotType slot;
}

/// An item of a grid can't go into this slot. It stays.
[Event(107)]
public partial class EventInventoryItemEquippedFailed
{
    public Inventory sourceInventory;
    public int InstanceID;
    public EquipmentSlotType slot;
}

/// A slot's item went into a grid.
[Event(108)]
public partial class EventInventoryItemUnequippedToInventory
{
    public Inventory sourceInventory;
    public ushort endX;
    public ushort endY;
    public EquipmentSlotType slot;
}

/// A slot's item stays, since the grid has no room for it.
[Event(109)]
public partial class EventInventoryItemUnequippedToInventoryFailed
{
    public Inventory targetInventory;
    public ushort endX;
    public ushort endY;
    public EquipmentSlotType slot;
}

/// An item was put into a slot, wherever it came from.
[Event(110)]
public partial class EventInventoryItemAddedToSlot
{
    public EntityHandle Owner;
    public InventoryItem inventoryItem;
    public EquipmentSlotType slot;
}

/// An item was taken out of a slot.
[Event(111)]
public partial class EventInventoryItemRemovedFromSlot
{
    public EntityHandle Owner;
    public InventoryItem inventoryItem;
    public EquipmentSlotType slot;
}
