namespace Draskel.Simulation;

/// <summary>The places where a character wears items.</summary>
public enum EquipmentSlotType { Weapon, Armor, Drone, Passive1, Passive2, Action1, Action2, Outfit, All }

// Each of these components is one slot of a character. The slot is empty while its item has no config.

[Component]
public partial struct WeaponSlot
{
    public EntityHandle Owner;
    public InventoryItem WeaponInventoryItem;
}

[Component]
public partial struct ArmorSlot
{
    public EntityHandle Owner;
    public InventoryItem ArmorInventoryItem;
}

[Component]
public partial struct DroneSlot
{
    public EntityHandle Owner;
    public InventoryItem DroneInventoryItem;
}

[Component]
public partial struct PassiveItemSlot1
{
    public EntityHandle Owner;
    public InventoryItem PassiveInventoryItem;
}

[Component]
public partial struct PassiveItemSlot2
{
    public EntityHandle Owner;
    public InventoryItem PassiveInventoryItem;
}

[Component]
public partial struct QuickActionItemSlot1
{
    public EntityHandle Owner;
    public InventoryItem QuickActionInventoryItem;
}

[Component]
public partial struct QuickActionItemSlot2
{
    public EntityHandle Owner;
    public InventoryItem QuickActionInventoryItem;
}

[Component]
public partial struct OutfitSlot
{
    public EntityHandle Owner;
    public InventoryItem OutfitInventoryItem;
}
