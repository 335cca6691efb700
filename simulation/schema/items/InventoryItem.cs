namespace Draskel.Simulation;

/// <summary>A stack of equal items: in a grid, in a slot, on the ground or in a loot table. Without a config it is no item at all.</summary>
[Record]
public partial struct InventoryItem
{
    /// <summary>The largest stack. Designers' data has the same limit: a frame with a larger stack is refused, so no player could come back into that
    /// raid.</summary>
    public const int MostInStack = 1000;

    [Most(MostInStack)] public ushort StackSize;
    public ushort X;           // left column; far outside of every grid when worn
    public ushort Y;           // upper row
    private readonly short _gap;
    public int InstanceId;     // unique in a raid
    public ItemType Type;
    public Bool32 IsRotated;   // by a quarter turn
    private readonly int _gap2;
    public AssetRefItemConfig Config;
    public ItemData Data;
}

[AssetReference(typeof(ItemConfig), Seed = 233)] public partial struct AssetRefItemConfig;

public enum ItemType
{
    None = -1,
    All = 0,
    Weapon = 1000,
    Armor = 2000,
    Drone = 3000,
    Passive = 4000,
    QuickActionItem = 5000,
    Trinket = 6000,
    Coin = 7000,
    Heal = 8000,
    Resource = 9000,
    Outfit = 10000,
    Utility = 11000,
}

public enum Rarity { Common, Uncommon, Rare, Epic, Legendary }

[Command(11, Sender.Headquarters)]
public partial class UpgradeInventoryItemCommand
{
    public EntityHandle Owner;
    public int InstanceId;
}

/// <summary>An item's level went up. <c>inventoryItem</c> already has the new level.</summary>
[Signal]
public interface ISignalItemUpgradedSignal
{
    void ItemUpgradedSignal(Frame frame, EntityHandle owner, InventoryItem inventoryItem);
}

/// <summary>An item's level went up.</summary>
[Event(94)] public partial class EventItemUpgraded { public EntityHandle Owner; public InventoryItem InventoryItem; }
