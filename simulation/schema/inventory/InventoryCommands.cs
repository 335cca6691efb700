namespace Draskel.Simulation;

// What players do in their backpacks. `InstanceID` names the item.

/// To another place, or into another grid.
[Command(4)]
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
[Command(5)]
public partial class DropInventoryItemCommand
{
    public EntityHandle SourceInventory;
    public int InstanceID;
}

/// Gone for good: sold or scrapped in the headquarters.
[Command(18)]
public partial class RemoveInventoryItemCommand
{
    public EntityHandle Owner;
    public int InstanceID;
}

/// From the stash into the backpack.
[Command(19)]
public partial class AddNewInventoryItemCommand
{
    public EntityHandle Owner;
    public InventoryItem InventoryItem;
    public int X;
    public int Y;
}

/// From the stash onto the ground.
[Command(20)]
public partial class DropNewInventoryItemCommand
{
    public EntityHandle Owner;
    public InventoryItem InventoryItem;
}
