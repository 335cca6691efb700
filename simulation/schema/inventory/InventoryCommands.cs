namespace Draskel.Simulation;

// What players do in their backpacks and pockets, and in the box that they are looking into. `InstanceId` names the item.

/// <summary>Moves an item within its grid or into another one.</summary>
[Command(4, Sender.Anybody)]
public partial class MoveInventoryItemCommand
{
    public EntityHandle SourceInventory;
    public EntityHandle TargetInventory;
    public int InstanceId;
    public int EndX;
    public int EndY;
    public bool WantRotation;
}

/// <summary>Drops an item onto the ground.</summary>
[Command(5, Sender.Anybody)]
public partial class DropInventoryItemCommand
{
    public EntityHandle SourceInventory;
    public int InstanceId;
}

/// <summary>Takes an item out of the session: it is sold or scrapped, or goes to the player's own stash or purse.</summary>
[Command(18, Sender.Anybody)]
public partial class RemoveInventoryItemCommand
{
    public EntityHandle Owner;   // of the grid
    public int InstanceId;
}

/// <summary>Puts an item of the stash into a grid.</summary>
[Command(19, Sender.Headquarters)]
public partial class AddNewInventoryItemCommand
{
    public EntityHandle Owner;   // of the grid
    public InventoryItem InventoryItem;
    public int X;
    public int Y;
}

/// <summary>Drops an item of the stash onto the ground.</summary>
[Command(20, Sender.Headquarters)]
public partial class DropNewInventoryItemCommand
{
    public EntityHandle Owner;
    public InventoryItem InventoryItem;
}
