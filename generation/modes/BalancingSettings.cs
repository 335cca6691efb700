namespace Draskel.Generation;

/// Figures on which raids and prices stand.
[AssetFolder("balancing")]
public sealed class BalancingSettings : Asset
{
    /// Cells of the stash: columns and rows.
    public IntPair weaponInventorySize { get; init; } = new() { x = 4, y = 10 };
    public IntPair armorInventorySize { get; init; } = new() { x = 4, y = 9 };
    public IntPair actionItemInventorySize { get; init; } = new() { x = 4, y = 8 };
    public IntPair passiveItemInventorySize { get; init; } = new() { x = 4, y = 7 };

    /// How far apart those enemies stand who fill the map.
    public Fixed poissonRadiusZombie { get; init; } = 10;

    /// No enemy stands nearer to where players begin.
    public Fixed raduisSpawnExtractEnemies { get; init; } = 8;

    /// The part of its worth that an item brings when it is scrapped.
    public Fixed scrapSaleBuybackPercent { get; init; } = Fixed.Ratio(9, 10);

    public ItemRarityValue[] weaponRarityValues { get; init; } = [];
    public ItemRarityValue[] armorRarityValues { get; init; } = [];
    public ItemRarityValue[] passiveRarityValues { get; init; } = [];
    public ItemRarityValue[] actionItemRarityValues { get; init; } = [];
    public ItemRarityValue[] trinketItemRarityValues { get; init; } = [];

    /// None for kinds of items that aren't sold.
    public ItemRarityValue? GetInventoryItemRarityValue(ItemConfig item)
    {
        var list = item.ItemType switch
        {
            ItemType.Weapon => weaponRarityValues,
            ItemType.Armor => armorRarityValues,
            ItemType.Passive => passiveRarityValues,
            ItemType.QuickActionItem => actionItemRarityValues,
            ItemType.Trinket => trinketItemRarityValues,
            _ => [],
        };
        return Array.Find(list, value => value.rarity == item.Rarity);
    }

    /// In gold.
    public int GetPriceShop(ItemConfig? item) =>
        item is null or { isFree: true } ? 0
        : item.OverridePriceShop > 0 ? item.OverridePriceShop
        : GetInventoryItemRarityValue(item)?.PriceShop ?? 0;

    /// What an item of a kind and rarity costs, and its worth in scraps for each cell.
    public sealed class ItemRarityValue
    {
        public Rarity rarity { get; init; }
        public int PriceShop { get; init; }
        public int ScrapValue { get; init; }
    }
}
