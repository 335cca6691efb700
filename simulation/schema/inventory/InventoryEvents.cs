namespace Draskel.Simulation;

// The inventories and items in these events are copies. `EndX` and `EndY` are the item's column and row in the target grid.

[Event(95, Silent = true)] public partial class EventInventoryItemRotated;
[Event(96, Silent = true)] public partial class EventInventoryItemRotatedFailed;

/// <summary>An item was put into a grid.</summary>
[Event(97)]
public partial class EventInventoryItemAdded
{
    public Inventory TargetInventory;
    public ushort EndX;
    public ushort EndY;
    public InventoryItem InventoryItem;
}

[Event(98, Silent = true)] public partial class EventInventoryItemRemoved;

/// <summary>An item left its grid and the session, or was merged into another stack.</summary>
[Event(99)] public partial class EventInventoryItemDestroyed { public Inventory SourceInventory; public int InstanceId; }

/// <summary>An item moved within its grid or into another one. Also raised for both stacks when only a part of one went into the other: they stay where they
/// are.</summary>
[Event(100)]
public partial class EventInventoryItemMoved
{
    public Inventory SourceInventory;
    public Inventory TargetInventory;
    public int InstanceId;
    public ushort EndX;
    public ushort EndY;
}

/// <summary>An item can't go where it was moved. It stays.</summary>
[Event(101)]
public partial class EventInventoryItemMovedFailed
{
    public Inventory SourceInventory;
    public Inventory TargetInventory;
    public int InstanceId;
    public Bool32 TransferredStack;
}

/// <summary><c>StackSize</c> items of a moved stack went into another stack.</summary>
[Event(102)]
public partial class EventInventoryItemStackTransferred
{
    public Inventory TargetInventory;
    public int SourceInstanceId;
    public ushort EndX;
    public ushort EndY;
    public ushort StackSize;
}

/// <summary>A moved item changed places with another one.</summary>
[Event(103)]
public partial class EventInventoryItemSwapped
{
    public Inventory SourceInventory;
    public Inventory TargetInventory;
    public int InstanceId;
    public ushort EndX;
    public ushort EndY;
}

/// <summary>An item fell out of a grid.</summary>
[Event(104)] public partial class EventInventoryItemDropped { public Inventory SourceInventory; public int InstanceId; }

[Event(112, Silent = true)] public partial class EventInventoryItemRemovedFromInventory;

/// <summary>An entity died and is about to lose these items and this gold.</summary>
[Event(114)] public partial class EventInventoryBeforeKill { public EntityHandle Source; public Inventory Inventory; public int Gold; }
