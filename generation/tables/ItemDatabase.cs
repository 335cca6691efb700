using System.Collections.Concurrent;

namespace Draskel.Generation;

/// <summary>All items, and the raids in which they are found.</summary>
[AssetFolder("item-lists")]
public sealed class ItemDatabase : Asset, IChecked
{
    private AssetDatabase _assets = new();
    private readonly ConcurrentDictionary<string, ItemConfig[]> _ofMap = [];

    public required AssetRefItemConfig GoldConfig { get; init; }
    public required AssetRefItemConfig BasicWeaponConfig { get; init; }

    /// <summary>Trinkets that are found only in some raids, each with the ids of these raids. All other items are found everywhere.</summary>
    public OrderedDictionary<string, string[]> OnlyIn { get; init; } = [];

    /// <summary>All items, ordered by their names.</summary>
    public IReadOnlyList<ItemConfig> Items { get; private set; } = [];

    public override void Loaded(AssetDatabase assets)
    {
        _assets = assets;
        Items = [.. assets.All.OfType<ItemConfig>().OrderBy(item => item.Name, StringComparer.Ordinal)];
    }

    public void Check(CheckReport report)
    {
        string[] raids = [.. report.Assets.All.OfType<PlayData>().Select(static raid => raid.RaidId)];
        foreach (var (item, places) in OnlyIn)
        {
            var field = $"{nameof(OnlyIn)}.{item}";
            if (report.Assets.Find<ItemConfig>(item) is not { } known)
            {
                var trinkets = report.Assets.All.OfType<TrinketConfig>().Select(static trinket => trinket.Name);
                report.Problem(field, $"is no item.{NameSuggestions.Suggest(item, trinkets)}");
            }
            else if (known is not TrinketConfig)
                report.Problem(field, "is no trinket, and boxes hold all else everywhere. Take it out.");
            foreach (var place in places.Except(raids))
                report.Problem(field, $"names \"{place}\", which is no raid's id.{NameSuggestions.Suggest(place, raids)}");
        }
    }

    /// <summary>The items that are found in a raid. <c>mapId</c>: the id of its mode.</summary>
    public IReadOnlyList<ItemConfig> GetItemConfigs(string mapId) =>
        _ofMap.GetOrAdd(mapId, id => [.. Items.Where(item => !OnlyIn.TryGetValue(item.Name, out var modes) || modes.Contains(id))]);

    public bool HasItemOfType(ItemType type, string mapId) => GetItemConfigs(mapId).Any(item => item.ItemType == type);

    public IEnumerable<ItemConfig> GetAllDroppable(Rarity rarity, ItemType type, string mapId) =>
        GetItemConfigs(mapId).Where(item => item.IsDroppable && item.Rarity == rarity && item.ItemType == type);

    /// <summary>Draws a droppable item of these types. <c>downgradeIfNotFound</c>: a lower rarity will do if this one has none. Null: there is no such item.</summary>
    public ItemConfig? GetRandomItemOfType(
        ItemType[] types, Rarity rarity, bool downgradeIfNotFound, ClientRandom random, bool withFreeItems = true)
    {
        for (var wanted = rarity; wanted >= Rarity.Common; wanted--)
        {
            var found = Items.Where(item =>
                item.IsDroppable && item.Rarity == wanted && types.Contains(item.ItemType) && (withFreeItems || !item.IsFree)).ToArray();
            if (found.Length > 0) return random.Pick(found);
            if (!downgradeIfNotFound) break;
        }

        return null;
    }

    /// <summary>Makes a new stack of this item. Its <c>InstanceId</c> is still 0.</summary>
    public static InventoryItem Make(ItemConfig item, int stackSize = 1) => InventoryItem.FromConfig(item, item.ItemType, 0, stackSize);

    public InventoryItem GetGold(int amount) =>
        _assets.Find<ItemConfig>(GoldConfig.Id) is { } gold ? Make(gold, Math.Min(amount, ushort.MaxValue)) : default;
}
