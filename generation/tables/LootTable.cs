namespace Draskel.Generation;

public enum RewardType { GOLD, HEALTH, DRONE, WEAPON, ARMOR, TRINKET, PASSIVE, QUICK_ACTION_ITEM, RESOURCE, OUTFIT }

/// <summary>What can be found in a raid, and how often.</summary>
[AssetFolder("loot-tables"), ByName]
public sealed class LootTable : Asset, IChecked
{
    /// <summary>What containers hold: kinds of items, and their rarities.</summary>
    public WeightedValue<RewardType>[] rewards { get; init; } = [];
    public WeightedValue<Rarity>[] qualities { get; init; } = [];

    /// <summary>What supply drops hold. Empty: the same as containers.</summary>
    public WeightedValue<RewardType>[] dropRewards { get; init; } = [];
    public WeightedValue<Rarity>[] dropQualities { get; init; } = [];

    public WeightedValue<ResourceType>[] trinketTypes { get; init; } = [];

    /// <summary>How many coins a find of gold has, for each rarity.</summary>
    [Allowed(0, InventoryItem.MostInStack)] public int[] goldTiers { get; init; } = [];

    /// <summary>How many gold pots stand at one place (the second number is inclusive), and how many coins each holds (there it is exclusive).</summary>
    [Allowed(0, 100, IsRange = true)] public IntPair GoldPotAmountPerSpawnPoint { get; init; }
    [Allowed(0, InventoryItem.MostInStack, IsRange = true)] public IntPair GoldPotGoldAmount { get; init; }

    /// <summary>The chance in percent that a gold pot has a heart in it, which heals.</summary>
    [Allowed(0, 100)] public Fixed PotsHealDropChances { get; init; }

    /// <summary>Draws items for containers. There may be fewer than <c>amount</c>, as a kind of item may be missing in the raid.</summary>
    public List<InventoryItem> GetLootItems(
        int amount, ItemDatabase items, string mapID, ClientRandom random, params ItemType[] typeBlacklist) =>
        GetItems(amount, rewards, qualities, items, mapID, random, typeBlacklist);

    /// <summary>Draws items for supply drops.</summary>
    public List<InventoryItem> GetLootDropItems(
        int amount, ItemDatabase items, string mapID, ClientRandom random, params ItemType[] typeBlacklist) =>
        GetItems(
            amount, dropRewards.Length > 0 ? dropRewards : rewards, dropQualities.Length > 0 ? dropQualities : qualities,
            items, mapID, random, typeBlacklist);

    /// <summary>The items that enemies can carry, with their weights.</summary>
    public IEnumerable<WeightedValue<InventoryItem>> GetWeightedItems(ItemDatabase items, string mapID)
    {
        foreach (var reward in rewards.Where(reward => reward.Weight > 0))
        {
            // Gold and other rewards that have no type of item count as armor here.
            var type = GetItemType(reward.Value) is var known and not ItemType.None ? known : ItemType.Armor;
            foreach (var quality in qualities.Where(quality => quality.Weight > 0))
            {
                foreach (var item in items.GetAllDroppable(quality.Value, type, mapID))
                    yield return new(ItemDatabase.Make(item), reward.Weight * quality.Weight);
            }
        }
    }

    public void Check(CheckReport report)
    {
        report.CheckTable(nameof(rewards), rewards);
        report.CheckTable(nameof(qualities), qualities);
        report.CheckTable(nameof(trinketTypes), trinketTypes);
        foreach (var row in rewards.Concat(dropRewards))
        {
            if (row.Weight > 0 && row.Value != RewardType.GOLD && GetItemType(row.Value) == ItemType.None)
                report.Problem(nameof(rewards), $"names {row.Value}, of which nothing can be found: boxes would stay empty. Take it out.");
        }

        var trinkets = report.Assets.All.OfType<TrinketConfig>();
        foreach (var row in trinketTypes.Where(row => row.Weight > 0 && !trinkets.Any(trinket => trinket.ResourceType == row.Value)))
            report.Problem(nameof(trinketTypes), $"names {row.Value}, and no trinket is worth any: boxes would stay empty. Take it out.");
        if (goldTiers.Length != Enum.GetValues<Rarity>().Length)
            report.Problem(nameof(goldTiers), "has to have a number for each of the five rarities.");
        foreach (var row in rewards.Select(row => row.Weight).Concat(qualities.Select(row => row.Weight)))
        {
            if (row != Fixed.Floor(row))
                report.Problem(nameof(rewards), $"and qualities have whole weights, since their products are cut. {row} isn't.");
        }
    }

    private static ItemType GetItemType(RewardType reward) => reward switch
    {
        RewardType.WEAPON => ItemType.Weapon,
        RewardType.ARMOR => ItemType.Armor,
        RewardType.TRINKET => ItemType.Trinket,
        RewardType.PASSIVE => ItemType.Passive,
        RewardType.QUICK_ACTION_ITEM => ItemType.QuickActionItem,
        _ => ItemType.None,
    };

    private List<InventoryItem> GetItems(
        int amount, WeightedValue<RewardType>[] rewards, WeightedValue<Rarity>[] qualities,
        ItemDatabase items, string mapID, ClientRandom random, ItemType[] typeBlacklist)
    {
        var found = new List<InventoryItem>();
        WeightedValue<RewardType>[] allowed = [.. rewards.Where(row => !typeBlacklist.Contains(GetItemType(row.Value)))];
        if (allowed.Length == 0) return found;

        for (var i = 0; i < amount; i++)
        {
            var reward = allowed.WeightedRandomValue(random);
            var type = GetItemType(reward);
            if (reward == RewardType.GOLD) found.Add(items.GetGold(goldTiers[(int)qualities.WeightedRandomValue(random)]));
            else if (type != ItemType.None && items.HasItemOfType(type, mapID) && Draw(type, qualities, items, mapID, random) is { } item)
                found.Add(ItemDatabase.Make(item));
        }

        return found;
    }

    private ItemConfig? Draw(ItemType type, WeightedValue<Rarity>[] qualities, ItemDatabase items, string mapID, ClientRandom random)
    {
        if (type != ItemType.Trinket)
            return items.GetRandomItemOfType([type], qualities.WeightedRandomValue(random), downgradeIfNotFound: true, random);

        var resource = trinketTypes.WeightedRandomValue(random);
        var trinkets = items.GetAllDroppable(qualities.WeightedRandomValue(random), type, mapID)
            .Where(item => item is TrinketConfig trinket && trinket.ResourceType == resource).ToArray();
        return trinkets.Length == 0 ? null : random.Pick(trinkets);
    }
}

[AssetReference(typeof(LootTable))] public partial struct AssetRefLootTable;
