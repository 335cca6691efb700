namespace Draskel.Generation;

/// <summary>Figures that balance raids and prices.</summary>
[AssetFolder("balancing")]
public sealed class BalancingSettings : Asset, IChecked
{
    /// <summary>How many columns and rows of cells the stash has at first, for each kind of item. Skills enlarge it.</summary>
    [Allowed(1, 100)] public IntPair WeaponInventorySize { get; init; } = new() { X = 4, Y = 10 };
    [Allowed(1, 100)] public IntPair ArmorInventorySize { get; init; } = new() { X = 4, Y = 9 };
    [Allowed(1, 100)] public IntPair ActionItemInventorySize { get; init; } = new() { X = 4, Y = 8 };
    [Allowed(1, 100)] public IntPair PassiveItemInventorySize { get; init; } = new() { X = 4, Y = 7 };

    /// <summary>The smallest distance between two of the enemies that are spread over the whole map.</summary>
    [Allowed(1, 1000)] public Fixed PoissonRadiusZombie { get; init; } = 10;

    /// <summary>The smallest distance between a place where players land and a generated enemy or a device that shoots.</summary>
    [Allowed(0, 1000)] public Fixed RadiusSpawnExtractEnemies { get; init; } = 8;

    /// <summary>How many cells of an unknown item a player searches in a second.</summary>
    [Allowed(Above = "0", To = "1000")] public Fixed DiscoveryRate { get; init; } = Fixed.Ratio(1, 10);

    /// <summary>Not used: the shop sells an item for its <c>PriceShop</c>.</summary>
    [WithoutRule] public Fixed SellMarkup { get; init; } = Fixed.Ratio(3, 10);

    /// <summary>Which part of an item's worth in scraps a player gets for scrapping it.</summary>
    [Allowed(0, 1)] public float ScrapSaleBuybackPercent { get; init; } = .9f;

    /// <summary>How many lost loadouts are kept to be bought back. In a full list, a new one replaces one that was bought back, or else the oldest.</summary>
    [Allowed(0, 100)] public int MaxLoadoutSave { get; init; } = 3;

    /// <summary>Lost loadouts that are worth at most this much gold come back for watching an advertisement.</summary>
    [Allowed(0, 1000000)] public int MaxPriceForRewarded { get; init; } = 3000;

    public ItemRarityValue[] WeaponRarityValues { get; init; } = [];
    public ItemRarityValue[] ArmorRarityValues { get; init; } = [];
    public ItemRarityValue[] PassiveRarityValues { get; init; } = [];
    public ItemRarityValue[] ActionItemRarityValues { get; init; } = [];
    public ItemRarityValue[] TrinketItemRarityValues { get; init; } = [];

    /// <summary>What one currency is worth in another.</summary>
    public ConverterData[] Converters { get; init; } = [];
    public RarityWeaponUpgradeLevelData[] WeaponUpgradeLevelData { get; init; } = [];

    /// <summary>The prices of items of this kind and rarity. Null: they have none.</summary>
    public ItemRarityValue? GetInventoryItemRarityValue(ItemConfig item) =>
        ValuesOf(item.ItemType) is var (_, list) ? Array.Find(list, value => value.Rarity == item.Rarity) : null;

    private (string Field, ItemRarityValue[] List)? ValuesOf(ItemType type) => type switch
    {
        ItemType.Weapon => (nameof(WeaponRarityValues), WeaponRarityValues),
        ItemType.Armor => (nameof(ArmorRarityValues), ArmorRarityValues),
        ItemType.Passive => (nameof(PassiveRarityValues), PassiveRarityValues),
        ItemType.QuickActionItem => (nameof(ActionItemRarityValues), ActionItemRarityValues),
        ItemType.Trinket => (nameof(TrinketItemRarityValues), TrinketItemRarityValues),
        _ => null,
    };

    public void Check(CheckReport report)
    {
        var highest = report.Assets.All.OfType<GameplaySettings>()
            .Select(settings => (int)settings.HighestItemLevel).DefaultIfEmpty(int.MaxValue).Max();
        foreach (var row in WeaponUpgradeLevelData.Where(row => row.WeaponUpgradeLevelData.Length > highest))
        {
            report.Problem(nameof(WeaponUpgradeLevelData),
                $"sells {row.WeaponUpgradeLevelData.Length} levels for {row.Rarity}, and raids count {highest}. "
                + "Take some out, or raise HighestItemLevel in gameplay/.");
        }

        var pricedByRarity = report.Assets.All.OfType<ItemConfig>().Where(item => item.IsDroppable && !item.IsFree && item.OverridePriceShop == 0);
        foreach (var item in pricedByRarity)
        {
            if (ValuesOf(item.ItemType) is var (field, list) && !Array.Exists(list, value => value.Rarity == item.Rarity))
                report.Problem(field, $"has no row for {item.Rarity}, which \"{item.Name}\" is. Add one, or it costs nothing.");
        }
    }

    /// <summary>What a full kit of common items costs, in gold: weapon, armor, two quick items and two passive ones.</summary>
    public int CommonKit
    {
        get
        {
            return Price(WeaponRarityValues) + Price(ArmorRarityValues) + 2 * (Price(ActionItemRarityValues) + Price(PassiveRarityValues));

            static int Price(ItemRarityValue[] list) => Array.Find(list, static value => value.Rarity == Rarity.Common)?.PriceShop ?? 0;
        }
    }

    /// <summary>What the item costs in the shop, in gold.</summary>
    public int GetPriceShop(ItemConfig? item) =>
        item is null or { IsFree: true } ? 0
        : item.OverridePriceShop > 0 ? item.OverridePriceShop
        : GetInventoryItemRarityValue(item)?.PriceShop ?? 0;

    /// <summary>What each upgrade of a weapon of this rarity costs, from the first level on.</summary>
    public WeaponUpgradeLevel[] GetUpgradeLevelData(Rarity rarity) =>
        Array.Find(WeaponUpgradeLevelData, data => data.Rarity == rarity)?.WeaponUpgradeLevelData ?? [];

    /// <summary>What the upgrade from <c>level</c> to the next one costs. Null: there is no further level.</summary>
    public WeaponUpgradeLevel? GetWeaponUpgradeLevelDataAtLevel(Rarity rarity, int level) =>
        GetUpgradeLevelData(rarity).ElementAtOrDefault(level);

    /// <summary>How much of the currency <c>to</c> a player gets for <c>fromValue</c> of <c>from</c>. Null: <c>from</c> can't be changed into
    /// <c>to</c>.</summary>
    public int? GetConvertValue(ResourceType from, int fromValue, ResourceType to) =>
        Array.Find(Converters, data => data.From == from && data.To == to) is { } rule
            ? (int)((long)rule.ToValue * fromValue / rule.FromValue)
            : null;

    public sealed class ConverterData
    {
        public required ResourceType From { get; init; }
        [Allowed(1, 1000000)] public required int FromValue { get; init; }
        public required ResourceType To { get; init; }
        [Allowed(0, 1000000)] public required int ToValue { get; init; }
    }

    public sealed class WeaponUpgradeLevel
    {
        [Allowed(0, 1000000)] public required int ScrapCost { get; init; }
    }

    public sealed class RarityWeaponUpgradeLevelData
    {
        public required Rarity Rarity { get; init; }
        public required WeaponUpgradeLevel[] WeaponUpgradeLevelData { get; init; }
    }

    /// <summary>What an item of a kind and rarity costs, and its worth in scraps for each cell.</summary>
    public sealed class ItemRarityValue
    {
        public required Rarity Rarity { get; init; }
        [Allowed(0, 1000000)] public required int PriceShop { get; init; }
        [Allowed(0, 1000000)] public required int ScrapValue { get; init; }
    }
}
