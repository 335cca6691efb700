namespace Draskel.Client;

/// What an item's next level costs in scraps, and what it brings when it is taken apart.
static class Upgrades
{
    static readonly ItemCatalogue catalogue = new(GameAssets.Rules,
        GameAssets.All.All.OfType<ResourceData>().Single(static data => data.resourceType == ResourceType.Scraps));

    public static int ScrapValueOf(in InventoryItem item) => catalogue.GetScrapPrice(item).Amount;

    /// None at the last level.
    public static int? CostOf(in InventoryItem item) => ItemRecord.ConfigOf(item) is { } config
        ? GameAssets.Rules.Balancing.GetWeaponUpgradeLevelDataAtLevel(config.Rarity, Looks.LevelOf(item, config))?.ScrapCost : null;

    /// The session's own rule, for what it doesn't hold.
    public static InventoryItem Raised(InventoryItem item)
    {
        if (ItemRecord.ConfigOf(item) is ArmorConfig) item.Data.Armor.Level++;
        else item.Data.Weapon.Level++;
        return item;
    }
}
