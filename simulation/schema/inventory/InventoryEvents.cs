namespace Draskel.Simulation;

// Inventories and items are copies. `endX` and `endY` are cells of the target grid.

[Event(95, Silent = true)] public partial class EventInventoryItemRotated;
[Event(96, Silent = true)] public partial class EventInventoryItemRotatedFailed;

/// An item was put into a grid.
[Event(97)]
public partial class EventInventoryItemAdded
{
    public Inventory targetInventory;
    public ushort endX;
    public ushort endY;
    public InventoryItem InventoryItem;
}

[Event(98, Silent = true)] public partial class EventInventoryItemRemoved;

/// An item of a grid is no more: destroyed, or merged into another stack.
[Event(99)] public partial class EventInventoryItemDestroyed { public Inventory sourceInventory; public int InstanceID; }

/// An item moved within its grid or into another one.
[Event(100)]
public partial class EventInventoryItemMoved
{
    public Inventory sourceInventory;
    public Inventory targetInventory;
    public int InstanceID;
    public ushort endX;
    public ushort endY;
}

/// An item can't go where it was moved. It stays.
[Event(101)]
public partial class EventInventoryItemMovedFailed
{
    public Inventory sourceInventory;
    public Inventory targetInventory;
    public int InstanceID;
    public Bool32 transferredStack;
}

/// A moved stack filled another one up, by `stackSize` items.
[Event(102)]
public partial class EventInventoryItemStackTransferred
{
    public Inventory targetInventory;
    public int sourceInstanceID;
    public ushort endX;
    public ushort endY;
    public ushort stackSize;
}

/// A moved item changed places with another one.
[Event(103)]
public partial class EventInventoryItemSwapped
{
    public Inventory sourceInventory;
    public Inventory targetInventory;
    public int InstanceID;
    public ushort endX;
    public ushort endY;
}

/// An item fell out of a grid.
[Event(104)] public partial class EventInventoryItemDropped { public Inventory sourceInventory; public int InstanceID; }

[Event(112, Silent = true)] public partial class EventInventoryItemRemovedFromInventory;

/// A character died and is about to lose these items and this gold.
[Event(114)] public partial class EventInventoryBeforeKill { public EntityHandle Source; public Inventory inventory; public int gold; }
