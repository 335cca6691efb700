namespace Draskel.Simulation;

/// Onto the ground.
[Command(6, Sender.Anybody)]
public partial class DropSlotInventoryItemCommand
{
    public EntityHandle Owner;
    public EquipmentSlotType SlotType;
}

/// From a grid into a slot.
[Command(7, Sender.Anybody)]
public partial class EquipInventoryItemCommand
{
    public EntityHandle SourceInventory;
    public int InstanceID;
    public EquipmentSlotType SlotType;
    public EntityHandle Owner;
}

/// From a slot into a grid.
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

/// From the stash into a slot.
[Command(17, Sender.Headquarters)]
public partial class EquipNewInventoryItemCommand
{
    public EntityHandle Owner;
    public EquipmentSlotType SlotType;
    public InventoryItem InventoryItem;
}

/// Gone for good: sold or scrapped while it was worn.
[Command(54, Sender.Anybody)]
public partial class RemoveEquippedItemCommand
{
    public EntityHandle Owner;
    public EquipmentSlotType SlotType;
}
