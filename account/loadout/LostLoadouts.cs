using System.Text.Json.Nodes;

namespace Draskel.Accounts;

/// <summary>The last loadouts that the player has lost in raids and can buy back, the oldest first. <c>giveBack</c> brings home what he has bought.</summary>
public sealed class LostLoadouts(RuleContext rules, Action<LoadoutRetrieval> giveBack)
{
    private readonly List<LoadoutRetrieval> _loadouts = [];

    public UnreadableRecords Unread { get; } = new();

    /// <summary>The loadout that the player lost last. Null: he wore nothing then, or has lost none since the game started.</summary>
    public LoadoutRetrieval? OfLastRaid { get; private set; }

    /// <summary>Loadouts that can be bought back, and those that were.</summary>
    public IReadOnlyList<LoadoutRetrieval> All => _loadouts;

    /// <summary>Adds a loadout, unless it has nothing that can be bought back. In a full list it replaces one that was bought back or is worth nothing, or else the
    /// oldest.</summary>
    public void Add(LoadoutInfo loadout, string map, DateTime now)
    {
        OfLastRaid = null;
        if (!loadout.Gear.Any()) return;
        while (_loadouts.Count >= Math.Max(rules.Balancing.MaxLoadoutSave, 1)) _loadouts.Remove(GetCollectedLoadoutOrFirst()!);
        _loadouts.Add(OfLastRaid = new() { NameMap = map, TimeDate = $"{now}", LoadoutInfoSave = loadout });
        for (var i = 0; i < _loadouts.Count; i++) _loadouts[i].Index = i;
    }

    /// <summary>Whether the player can buy the loadout back only until he loses the next one.</summary>
    public bool IsLastChance(LoadoutRetrieval loadout) =>
        !loadout.IsRetrieved && _loadouts.Count >= rules.Balancing.MaxLoadoutSave && GetCollectedLoadoutOrFirst() == loadout;

    public int GetTotalPrice(LoadoutRetrieval loadout) => loadout.GetItems().Sum(item => rules.Balancing.GetPriceShop(rules.ConfigOf(item)));

    /// <summary>What it takes to get the loadout back, and how many gems if it takes any.</summary>
    public (LoadoutRetrieval.TypeCollect Type, int Gems) GetOffer(LoadoutRetrieval loadout)
    {
        if (loadout.IsRetrieved) return (LoadoutRetrieval.TypeCollect.Collected, 0);
        if (loadout.Raid != null) return (LoadoutRetrieval.TypeCollect.Awaited, 0);
        if (loadout.IsFree) return (LoadoutRetrieval.TypeCollect.Free, 0);
        var price = GetTotalPrice(loadout);
        if (price <= rules.Balancing.MaxPriceForRewarded) return (LoadoutRetrieval.TypeCollect.Reward, 0);
        if (rules.Balancing.GetConvertValue(ResourceType.Gold, price, ResourceType.HardCurrency) is { } gems)
            return (LoadoutRetrieval.TypeCollect.HardCurrency, gems);
        rules.Complain($"No conversion from {ResourceType.Gold} to {ResourceType.HardCurrency}");
        return (LoadoutRetrieval.TypeCollect.HardCurrency, 0);
    }

    /// <summary>Gives the items back to the player. <c>pay</c> takes the gems from him, and returns whether he had enough. If the offer is an advertisement,
    /// show it before this call.</summary>
    public bool TryRetrieve(LoadoutRetrieval loadout, Func<int, bool> pay)
    {
        if (!_loadouts.Contains(loadout))
        {
            rules.Complain($"Loadout not found in list => {loadout.NameText}");
            return false;
        }

        var (type, gems) = GetOffer(loadout);
        if (type == LoadoutRetrieval.TypeCollect.Collected) return false;
        if (type == LoadoutRetrieval.TypeCollect.HardCurrency && !pay(gems)) return false;
        loadout.Retrieve(giveBack);
        return true;
    }

    public JsonArray ToSave() => Unread.WriteAll(_loadouts.Select(loadout => loadout.Save(rules)));

    public void FromSave(JsonNode? saved)
    {
        _loadouts.Clear();
        Unread.Clear();
        _loadouts.AddRange(Unread.ReadAll(saved, record => LoadoutRetrieval.Load(rules, record)));
    }

    private LoadoutRetrieval? GetCollectedLoadoutOrFirst() =>
        _loadouts.Find(loadout => loadout.IsRetrieved || GetTotalPrice(loadout) == 0) ?? _loadouts.FirstOrDefault();
}
