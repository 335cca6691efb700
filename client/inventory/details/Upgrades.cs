namespace Draskel.Client;

/// What an item's next level costs in scraps, and what it brings when it is taken apart.
static class Upgrades
{
    public static int ScrapValueOf(in InventoryItem item) => GameAssets.Rules.Catalogue.GetScrapPrice(item).Amount;

    /// Hard to find, or paid for: nobody scraps it by one click.
    public static bool IsDear(InventoryItem item) =>
        ItemConfigs.ConfigOf(item) is { } config && (config.Rarity >= Simulation.Rarity.Rare || ItemLevels.LevelOf(item, config) > 0);

    /// None at the last level.
    public static int? CostOf(in InventoryItem item) => GameAssets.Rules.Catalogue.GetUpgradePrice(item)?.Amount;

    public static bool CanPay(in InventoryItem item) => CostOf(item) is not { } cost || ResourceManager.Instance!.scraps.CanRemove(cost);

    /// On a button that buys it.
    public static string CaptionOf(in InventoryItem item) => CostOf(item) is { } cost ? $"Upgrade <sprite name=scraps> {cost}" : "MAX LEVEL";
}
