namespace Draskel.Generation;

public enum RewardType { Gold, Health, Drone, Weapon, Armor, Trinket, Passive, QuickActionItem, Resource, Outfit }

/// <summary>What can be found in a raid, and how often.</summary>
[AssetFolder("loot-tables"), ByName]
public sealed class LootTable : Asset, IChecked
{
    /// <summary>What containers hold: kinds of items, and their rarities.</summary>
    public WeightedValue<RewardType>[] Rewards { get; init; } = [];
    public WeightedValue<Rarity>[] Qualities { get; init; } = [];

    /// <summary>What supply drops hold. Empty: the same as containers.</summary>
    public WeightedValue<RewardType>[] DropRewards { get; init; } = [];
    public WeightedValue<Rarity>[] DropQualities { get; init; } = [];

    public WeightedValue<ResourceType>[] TrinketTypes { get; init; } = [];

    /// <summary>How many coins a find of gold has, for each rarity.</summary>
    [Allowed(0, InventoryItem.MostInStack)] public int[] GoldTiers { get; init; } = [];

    /// <summary>How many gold pots stand at one place (the second number is inclusive), and how many coins each holds (there it is exclusive).</summary>
    [Allowed(0, 100, IsRange = true)] public IntPair GoldPotAmountPerSpawnPoint { get; init; }
    [Allowed(0, InventoryItem.MostInStack, IsRange = true)] public IntPair GoldPotGoldAmount { get; init; }

    /// <summary>The chance in percent that a gold pot has a heart in it, which heals.</summary>
    [Allowed(0, 100)] public Fixed PotsHealDropChances { get; init; }

    /// <summary>Draws items for containers. There may be fewer than <c>amount</c>, as a kind of item may be missing in the raid.</summary>
    public List<InventoryItem> GetLootItems(
        int amount, ItemDatabase items, string mapId, ClientRandom random, params ItemType[] typeBlacklist) =>
        GetItems(amount, Rewards, Qualities, items, mapId, random, typeBlacklist);

    /// <summary>Draws items for supply drops.</summary>
    public List<InventoryItem> GetLootDropItems(
        int amount, ItemDatabase items, string mapId, ClientRandom random, params ItemType[] typeBlacklist) =>
        GetItems(
            amount, DropRewards.Length > 0 ? DropRewards : Rewards, DropQualities.Length > 0 ? DropQualities : Qualities,
            items, mapId, random, typeBlacklist);

    /// <summary>The items that enemies can carry, with their weights.</summary>
    public IEnumerable<WeightedValue<InventoryItem>> GetWeightedItems(ItemDatabase items, string mapId)
    {
        foreach (var reward in Rewards.Where(reward => reward.Weight > 0))
        {
            // Gold and other rewards that have no type of item count as armor here.
            var type = GetItemType(reward.Value) is var known and not ItemType.None ? known : ItemType.Armor;
            foreach (var quality in Qualities.Where(quality => quality.Weight > 0))
            {
                foreach (var item in items.GetAllDroppable(quality.Value, type, mapId))
                    yield return new(ItemDatabase.Make(item), reward.Weight * quality.Weight);
            }
        }
    }

    public void Check(CheckReport report)
    {
        report.CheckTable(nameof(Rewards), Rewards);
        report.CheckTable(nameof(Qualities), Qualities);
        report.CheckTable(nameof(TrinketTypes), TrinketTypes);
        foreach (var row in Rewards.Concat(DropRewards))
        {
            if (row.Weight > 0 && row.Value != RewardType.Gold && GetItemType(row.Value) == ItemType.None)
                report.Problem(nameof(Rewards), $"names {row.Value}, of which nothing can be found: boxes would stay empty. Take it out.");
        }

        var trinkets = report.Assets.All.OfType<TrinketConfig>();
        foreach (var row in TrinketTypes.Where(row => row.Weight > 0 && !trinkets.Any(trinket => trinket.ResourceType == row.Value)))
            report.Problem(nameof(TrinketTypes), $"names {row.Value}, and no trinket is worth any: boxes would stay empty. Take it out.");
        if (GoldTiers.Length != Enum.GetValues<Rarity>().Length)
            report.Problem(nameof(GoldTiers), "has to have a number for each of the five rarities.");
        foreach (var row in Rewards.Select(row => row.Weight).Concat(Qualities.Select(row => row.Weight)))
        {
            if (row != Fixed.Floor(row))
                report.Problem(nameof(Rewards), $"and qualities have whole weights, since their products are cut. {row} isn't.");
        }
    }

    private static ItemType GetItemType(RewardType reward) => reward switch
    {
        RewardType.Weapon => ItemType.Weapon,
        RewardType.Armor => ItemType.Armor,
        RewardType.Trinket => ItemType.Trinket,
        RewardType.Passive => ItemType.Passive,
        RewardType.QuickActionItem => ItemType.QuickActionItem,
        _ => ItemType.None,
    };

    private List<InventoryItem> GetItems(
        int amount, WeightedValue<RewardType>[] rewards, WeightedValue<Rarity>[] qualities,
        ItemDatabase items, string mapId, ClientRandom random, ItemType[] typeBlacklist)
    {
        var found = new List<InventoryItem>();
        WeightedValue<RewardType>[] allowed = [.. rewards.Where(row => !typeBlacklist.Contains(GetItemType(row.Value)))];
        if (allowed.Length == 0) return found;

        for (var i = 0; i < amount; i++)
        {
            var reward = allowed.WeightedRandomValue(random);
            var type = GetItemType(reward);
            if (reward == RewardType.Gold) found.Add(items.GetGold(GoldTiers[(int)qualities.WeightedRandomValue(random)]));
            else if (type != ItemType.None && items.HasItemOfType(type, mapId) && Draw(type, qualities, items, mapId, random) is { } item)
                found.Add(ItemDatabase.Make(item));
        }

        return found;
    }

    private ItemConfig? Draw(ItemType type, WeightedValue<Rarity>[] qualities, ItemDatabase items, string mapId, ClientRandom random)
    {
        if (type != ItemType.Trinket)
            return items.GetRandomItemOfType([type], qualities.WeightedRandomValue(random), downgradeIfNotFound: true, random);

        var resource = TrinketTypes.WeightedRandomValue(random);
        var trinkets = items.GetAllDroppable(qualities.WeightedRandomValue(random), type, mapId)
            .Where(item => item is TrinketConfig trinket && trinket.ResourceType == resource).ToArray();
        return trinkets.Length == 0 ? null : random.Pick(trinkets);
    }
}

[AssetReference(typeof(LootTable))] public partial struct AssetRefLootTable;
