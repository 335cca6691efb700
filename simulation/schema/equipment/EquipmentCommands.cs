namespace Draskel.Simulation;

/// <summary>Drops a slot's item onto the ground.</summary>
[Command(6, Sender.Anybody)]
public partial class DropSlotInventoryItemCommand
{
    public EntityHandle Owner;
    public EquipmentSlotType SlotType;
}

/// <summary>Moves an item from a grid into a slot.</summary>
[Command(7, Sender.Anybody)]
public partial class EquipInventoryItemCommand
{
    public EntityHandle SourceInventory;
    public int InstanceId;
    public EquipmentSlotType SlotType;
    public EntityHandle Owner;
}

/// <summary>Moves an item from a slot into a grid.</summary>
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

/// <summary>Moves an item from the stash into a slot.</summary>
[Command(17, Sender.Headquarters)]
public partial class EquipNewInventoryItemCommand
{
    public EntityHandle Owner;
    public EquipmentSlotType SlotType;
    public InventoryItem InventoryItem;
}

/// <summary>Removes an item from its slot and from the session: it was sold or scrapped, or goes into the player's stash.</summary>
[Command(54, Sender.Anybody)]
public partial class RemoveEquippedItemCommand
{
    public EntityHandle Owner;
    public EquipmentSlotType SlotType;
}
