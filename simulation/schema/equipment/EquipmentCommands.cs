namespace Draskel.Simulation;

/// Drops a slot's item onto the ground.
[Command(6, Sender.Anybody)]
public partial class DropSlotInventoryItemCommand
{
    public EntityHandle Owner;
    public EquipmentSlotType SlotType;
}

/// Moves an item from a grid into a slot.
[Command(7, Sender.Anybody)]
public partial class EquipInventoryItemCommand
{
    public EntityHandle SourceInventory;
    public int InstanceID;
    public EquipmentSlotType SlotType;
    public EntityHandle Owner;
}

/// Moves an item from a slot into a grid.
[Command(8, Sender.Anybody)]
public partial class UnequipInventoryItemCommand
{
    public EntityHandle Owner;
    public EntityHandle TargetInventory;
    public int X;
    public int Y;
    public EquipmentSlotType SlotType;
    public bool WantRotation;
}

/// Moves an item from the stash into a slot.
[Command(17, Sender.Headquarters)]
public partial class EquipNewInventoryItemCommand
{
    public EntityHandle Owner;
    public EquipmentSlotType SlotType;
    public InventoryItem InventoryItem;
}

/// Removes an item from its slot for good: it was sold or scrapped.
[Command(54, Sender.Anybody)]
public partial class RemoveEquippedItemCommand
{
    public EntityHandle Owner;
    public EquipmentSlotType SlotType;
}
