namespace Draskel.Simulation;

/// What all items of a kind have in common.
[AssetFolder("items")]
public class ItemConfig : Asset
{
    /// The client finds views, pictures and saved items by it.
    public string ID => Name;

    /// May turn up as random loot.
    public bool IsDroppable { get; init; } = true;

    /// Cells that it covers when it isn't turned.
    [Allowed(1, 6)] public ushort SizeX { get; init; } = 1;
    [Allowed(1, 6)] public ushort SizeY { get; init; } = 1;

    public Rarity Rarity { get; init; }
    public ItemType ItemType { get; init; }
    [Allowed(1, InventoryItem.MostInStack)] public ushort MaxStackSize { get; init; } = 1;

    /// Gold in the shop; 0: the shop reckons it.
    public ushort OverridePriceShop { get; init; }
    public bool isFree { get; init; }

    /// Coins that become the player's money as soon as they are dragged.
    public bool DirectCollect { get; init; }

    /// Falls to the ground in several parts.
    public bool Decomposes { get; init; }

    public bool IsEquipable() => ItemType is ItemType.Weapon or ItemType.Armor or ItemType.Drone or ItemType.Passive
        or ItemType.QuickActionItem or ItemType.Outfit;
}
