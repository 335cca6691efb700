namespace Draskel.Accounts;

/// <summary>Finds items for shops, rewards and the stash, and says what they bring when they are scrapped.</summary>
public sealed class ItemCatalogue(RuleContext rules, ResourceData scraps)
{
    public InventoryItem GetInventoryItem(AssetGuid id) =>
        rules.Assets.Find<ItemConfig>(id) is { } config ? ItemDatabase.Make(config) : default;

    public InventoryItem GetInventoryItem(string id) =>
        rules.Assets.Find<ItemConfig>(id) is { } config ? ItemDatabase.Make(config) : default;

    public bool HasRandomItemOfTypes(params ItemType[] types) => rules.Items.Items.Any(item => types.Contains(item.ItemType));
    public IEnumerable<ItemConfig> GetItemsOfType(ItemType type) => rules.Items.Items.Where(item => item.ItemType == type);

    /// <summary>A random item of one of these types. The empty item: there is none.</summary>
    public InventoryItem GetRandomItemOfType(params ItemType[] types) =>
        Pick(rules.Items.Items.Where(item => item.IsDroppable && types.Contains(item.ItemType)));

    public InventoryItem GetRandomItem() => Pick(rules.Items.Items.Where(item => item.IsDroppable));

    /// <summary>A random item of these types. <c>downgradeIfNotFound</c>: if this rarity has none, the item comes from the next lower rarity that has
    /// one.</summary>
    public InventoryItem GetRandomItemOfType(ItemType[] types, Rarity rarity, bool downgradeIfNotFound) =>
        PickOf(types, rarity, downgradeIfNotFound, withFreeItems: true);

    /// <summary>A random item for the shop, which doesn't sell what every player has for free.</summary>
    public InventoryItem GetRandomItemOfTypeWithoutFreeItems(ItemType[] types, Rarity rarity, bool downgradeIfNotFound) =>
        PickOf(types, rarity, downgradeIfNotFound, withFreeItems: false);

    /// <summary>What an item is scrapped for: a price for its cells and all that was paid for its upgrades, less a share that is lost.</summary>
    public Price GetScrapPrice(in InventoryItem item)
    {
        if (rules.ConfigOf(item) is not { } config || rules.Balancing.GetInventoryItemRarityValue(config) is not { } value)
            return new Price(scraps, 0);
        var amount = value.ScrapValue * config.SizeX * config.SizeY;
        for (var level = 0; level < ItemLevels.LevelOf(item, config); level++)
            amount += rules.Balancing.GetWeaponUpgradeLevelDataAtLevel(config.Rarity, level)?.ScrapCost ?? 0;

        return new Price(scraps, (int)(rules.Balancing.ScrapSaleBuybackPercent * amount));
    }

    /// <summary>What the next upgrade costs. Null: the item can't be upgraded, or no further.</summary>
    public Price? GetUpgradePrice(in InventoryItem item) =>
        rules.ConfigOf(item) is { } config && ItemLevels.LevelOf(item, config) is { } level
            && rules.Balancing.GetWeaponUpgradeLevelDataAtLevel(config.Rarity, level) is { } next
            ? new Price(scraps, next.ScrapCost)
            : null;

    private InventoryItem PickOf(ItemType[] types, Rarity rarity, bool downgrade, bool withFreeItems)
    {
        if (rules.Items.GetRandomItemOfType(types, rarity, downgrade, rules.Random, withFreeItems) is { } config)
            return ItemDatabase.Make(config);
        rules.Complain($"Failed Adjusting for type: {string.Join(", ", types)} and rarity: {(downgrade ? Rarity.Common : rarity)}");
        return default;
    }

    private InventoryItem Pick(IEnumerable<ItemConfig> items)
    {
        ItemConfig[] found = [.. items];
        return found.Length == 0 ? default : ItemDatabase.Make(rules.Random.Pick(found));
    }
}
