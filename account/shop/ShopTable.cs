namespace Draskel.Accounts;

/// <summary>What the shop offers, and how often it gets new things.</summary>
[AssetFolder("shop")]
public sealed class ShopTable : Asset, IChecked
{
    /// <summary>What lies on a shelf, and how much of it.</summary>
    public struct DataShopCategories
    {
        public ShopCategory Category;
        public ItemType[] ListItems;
        [Allowed(0, 100)] public int InitialSlotCount;
    }

    /// <summary>An item that is given away, in a stack of a random size from <c>Least</c> to <c>Most</c>. Sizes above 10 are rounded to whole
    /// fifties.</summary>
    public struct FreeItemsStruct
    {
        public AssetRefItemConfig FreeItemConfig;
        [Allowed(0, 1000)] public int Least;
        [Allowed(0, 1000)] public int Most;
    }

    private static readonly ItemType[] FreeTypes =
        [ItemType.Weapon, ItemType.Armor, ItemType.Coin, ItemType.QuickActionItem, ItemType.Passive];

    /// <summary>How many seconds offers last before the shop replaces them all.</summary>
    [Allowed(60, 100000000)] public required int RefreshTime { get; init; }
    public required DataShopCategories[] Categories { get; init; }

    /// <summary>For each daily deal, the group of items from which it is drawn. The deals are shown in this order.</summary>
    public required ShopCategory[] DailyDeals { get; init; }

    public required WeightedValue<Rarity>[] WeaponTiers { get; init; }
    public required WeightedValue<Rarity>[] ArmorTiers { get; init; }
    public required WeightedValue<Rarity>[] GearTiers { get; init; }
    public required WeightedValue<Rarity>[] ItemTiers { get; init; }
    public required WeightedValue<Rarity>[] GoodDealTiers { get; init; }
    public FreeItemsStruct[] FreeItems { get; init; } = [];

    public IReadOnlyList<WeightedValue<Rarity>> GetLootDropInfo(ShopCategory category) => category switch
    {
        ShopCategory.Weapon => WeaponTiers,
        ShopCategory.Armor => ArmorTiers,
        ShopCategory.Gear => GearTiers,
        ShopCategory.DailyDeal or ShopCategory.FreeItem => GoodDealTiers,
        _ => ItemTiers,
    };

    /// <summary>Draws new offers for a shelf.</summary>
    public IEnumerable<InventoryItem> GetItems(ShopCategory category, RuleContext rules)
    {
        if (category == ShopCategory.DailyDeal) return DailyDeals.SelectMany(from => GetItems(1, from, TypesOf(from), rules));
        return GetItems(Categories.First(row => row.Category == category).InitialSlotCount, category, TypesOf(category), rules);
    }

    /// <summary>Draws random items for a shelf. There may be fewer than <c>amount</c>.</summary>
    public InventoryItem[] GetItems(int amount, ShopCategory category, ItemType[] listRewards, RuleContext rules)
    {
        var items = new List<InventoryItem>();
        for (var i = 0; i < amount; i++)
        {
            if (!rules.Catalogue.HasRandomItemOfTypes(listRewards)) rules.Complain($"No reward type found: {listRewards.FirstOrDefault()}");
            else if (category == ShopCategory.FreeItem && FreeItems.Length > 0) items.Add(GetFreeItem(rules));
            else items.Add(DrawNew());
        }

        return [.. items];

        // Draws an item that isn't in `items` yet: the same one twice on a shelf would look like a mistake. It comes twice only if these rarities have no other
        // item.
        InventoryItem DrawNew()
        {
            var tiers = GetLootDropInfo(category);
            var item = rules.Catalogue.GetRandomItemOfTypeWithoutFreeItems(listRewards, tiers.WeightedRandomValue(rules.Random), true);
            if (!items.Exists(other => other.Config == item.Config)) return item;

            var others = rules.Items.Items.Where(IsNew).ToLookup(static config => config.Rarity);
            WeightedValue<Rarity>[] left = [.. tiers.Where(tier => tier.Weight > 0 && others.Contains(tier.Value))];
            return left.Length == 0 ? item : ItemDatabase.Make(rules.Random.Pick([.. others[left.WeightedRandomValue(rules.Random)]]));
        }

        bool IsNew(ItemConfig config)
        {
            if (!config.IsDroppable || config.IsFree || !listRewards.Contains(config.ItemType)) return false;
            return !items.Exists(other => rules.ConfigOf(other) == config);
        }
    }

    /// <summary>Rounds to whole fifties: 74 coins become 50, and 75 become 100. Halfway between two, the even multiple counts: 125 become 100.</summary>
    public static int RoundRangeForCoins(int coinValue) => (int)Math.Round(coinValue / 50m, MidpointRounding.ToEven) * 50;

    public void Check(CheckReport report)
    {
        foreach (var shelf in Shop.Shelves.Where(shelf => shelf != ShopCategory.DailyDeal))
        {
            if (Categories.Count(row => row.Category == shelf) != 1) report.Problem(nameof(Categories), $"needs one row for {shelf}.");
        }

        foreach (var row in Categories.Where(row => !HasOffers(row)))
        {
            var types = string.Join(", ", row.ListItems ?? []);
            report.Problem(nameof(Categories), $"has {row.Category} with {types}, of which nothing can be sold. Name another type.");
        }

        if (DailyDeals.Any(deal => deal != ShopCategory.FreeItem && Categories.All(row => row.Category != deal)))
            report.Problem(nameof(DailyDeals), $"can only come from {nameof(ShopCategory.FreeItem)} and from shelves that have a row.");
        if (FreeItems.Any(static gift => gift.Least > gift.Most)) report.Problem(nameof(FreeItems), "needs the smaller number first.");
        report.CheckTable(nameof(WeaponTiers), WeaponTiers);
        report.CheckTable(nameof(ArmorTiers), ArmorTiers);
        report.CheckTable(nameof(GearTiers), GearTiers);
        report.CheckTable(nameof(ItemTiers), ItemTiers);
        report.CheckTable(nameof(GoodDealTiers), GoodDealTiers);

        bool HasOffers(DataShopCategories row) => report.Assets.All.OfType<ItemConfig>()
            .Any(item => item.IsDroppable && !item.IsFree && row.ListItems?.Contains(item.ItemType) == true);
    }

    private ItemType[] TypesOf(ShopCategory category) =>
        category == ShopCategory.FreeItem ? FreeTypes : Categories.First(row => row.Category == category).ListItems;

    private InventoryItem GetFreeItem(RuleContext rules)
    {
        var gift = rules.Random.Pick(FreeItems);
        var count = (int)rules.Random.Next((float)gift.Least, gift.Most);
        if (count > 10) count = RoundRangeForCoins(count);
        return rules.Assets.Find<ItemConfig>(gift.FreeItemConfig.Id) is { } config ? ItemDatabase.Make(config, count) : default;
    }
}
