namespace Draskel.Simulation;

// What players do in their backpacks and pockets, and in the box that they are looking into. `InstanceID` names the item.

/// To another place, or into another grid.
[Command(4, Sender.Anybody)]
public partial class MoveInventoryItemCommand
{
    public EntityHandle SourceInventory;
    public EntityHandle TargetInventory;
    public int InstanceID;
    public int EndX;
    public int EndY;
    public bool WantRotation;
}

/// Onto the ground.
[Command(5, Sender.Anybody)]
public partial class DropInventoryItemCommand
{
    public EntityHandle SourceInventory;
    public int InstanceID;
}

/// Out of the raid: sold, scrapped, or into the player's own stash and purse.
[Command(18, Sender.Anybody)]
public partial class RemoveInventoryItemCommand
{
    public EntityHandle Owner;   // of the grid
    public int InstanceID;
}

/// From the stash into a grid.
[Command(19, Sender.Headquarters)]
public partial class AddNewInventoryItemCommand
{
    public EntityHandle Owner;   // of the grid
    public InventoryItem InventoryItem;
    public int X;
    public int Y;
}

/// From the stash onto the ground.
[Command(20, Sender.Headquarters)]
public partial class DropNewInventoryItemCommand
{
    public EntityHandle Owner;
    public InventoryItem InventoryItem;
}
