namespace Draskel.Client;

/// What an item's next level costs in scraps, and what it brings when it is taken apart.
static class Upgrades
{
    public static int ScrapValueOf(in InventoryItem item) => GameAssets.Rules.Catalogue.GetScrapPrice(item).Amount;

    /// None at the last level.
    public static int? CostOf(in InventoryItem item) => GameAssets.Rules.Catalogue.GetUpgradePrice(item)?.Amount;
}
