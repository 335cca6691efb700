namespace Draskel.Client;

/// <summary>How many scraps the next level of an item costs, and how many the player gets for scrapping the item.</summary>
internal static class Upgrades
{
    public static int ScrapValueOf(in InventoryItem item) => GameAssets.Rules.Catalogue.GetScrapPrice(item).Amount;

    /// <summary>Whether the item is rare or upgraded. The player is asked before such an item is scrapped.</summary>
    public static bool IsDear(InventoryItem item) =>
        ItemConfigs.ConfigOf(item) is { } config && (config.Rarity >= Simulation.Rarity.Rare || ItemLevels.LevelOf(item, config) > 0);

    /// <summary>How many scraps the item's next level costs. Null: the item is at its last level, or can't be upgraded at all.</summary>
    public static int? CostOf(in InventoryItem item) => GameAssets.Rules.Catalogue.GetUpgradePrice(item)?.Amount;

    public static bool CanPay(in InventoryItem item) => CostOf(item) is not { } cost || ResourceManager.Instance!.Scraps.CanRemove(cost);

    /// <summary>The caption of a button that buys the next level.</summary>
    public static string CaptionOf(in InventoryItem item) =>
        CostOf(item) is { } cost ? $"Upgrade <sprite name=scraps> {cost}" : "MAX LEVEL";
}
