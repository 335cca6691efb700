namespace Draskel.Simulation;

/// <summary>A slot's item fell to the ground.</summary>
[Event(105)] public partial class EventInventoryItemDroppedFromSlot { public EntityHandle Owner; public EquipmentSlotType Slot; }

/// <summary>An item of a grid was put on.</summary>
[Event(106)]
public partial class EventInventoryItemEquipped
{
    public Inventory SourceInventory;
    public int InstanceId;
    public EquipmentSlotType Slot;
}

/// <summary>An item can't go into this slot. If it came from a grid, it stays there.</summary>
[Event(107)]
public partial class EventInventoryItemEquippedFailed
{
    public Inventory SourceInventory;
    public int InstanceId;
    public EquipmentSlotType Slot;
}

/// <summary>A slot's item went into a grid.</summary>
[Event(108)]
public partial class EventInventoryItemUnequippedToInventory
{
    public Inventory SourceInventory;
    public ushort EndX;
    public ushort EndY;
    public EquipmentSlotType Slot;
}

/// <summary>A slot's item stays: the grid has no room for it, or it can't be taken off now.</summary>
[Event(109)]
public partial class EventInventoryItemUnequippedToInventoryFailed
{
    public Inventory TargetInventory;
    public ushort EndX;
    public ushort EndY;
    public EquipmentSlotType Slot;
}

/// <summary>An item was put into a slot, wherever it came from.</summary>
[Event(110)]
public partial class EventInventoryItemAddedToSlot
{
    public EntityHandle Owner;
    public InventoryItem InventoryItem;
    public EquipmentSlotType Slot;
}

/// <summary>An item was taken out of its slot, and out of the session.</summary>
[Event(111)]
public partial class EventInventoryItemRemovedFromSlot
{
    public EntityHandle Owner;
    public InventoryItem InventoryItem;
    public EquipmentSlotType Slot;
}
