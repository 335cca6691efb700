using System.Text.Json.Nodes;

namespace Draskel.Accounts;

/// What players have as an insurance: the last loadouts that went into raids and can be bought back, the oldest first.
/// Whoever comes back from a raid has its one struck out. `giveBack` brings home what was bought.
public sealed class LostLoadouts(Rulebook rules, Action<LoadoutInfo> giveBack)
{
    private readonly List<LoadoutRetrieval> _loadouts = [];

    public UnreadRecords Unread { get; } = new();

    private LoadoutRetrieval? AtStake => _loadouts.Find(static loadout => loadout.Fate == LoadoutFate.AtStake);

    /// A raid may still give one back.
    public bool IsWaiting => AtStake != null;

    /// What he had when he set out for it, without what isn't his any more.
    public LoadoutInfo Brought => AtStake?.FindRest(rules) ?? new();

    /// What the last raid cost. None if the player has come back, or had nothing to lose.
    public LoadoutRetrieval? OfLastRaid { get => field is { IsUndecided: false } ? field : null; private set; }

    /// Those that can be bought back, and those that were.
    public IEnumerable<LoadoutRetrieval> All => _loadouts.Where(static loadout => !loadout.IsUndecided);

    public IEnumerable<LoadoutRetrieval> WithUndecided => _loadouts;

    /// A raid begins, or soon will: only then the oldest one makes room. Who has nothing to lose gets no record.
    public void Add(LoadoutInfo loadout, string? map, DateTime now, bool hasBegun = true)
    {
        TryRemoveLast();
        if (loadout.IsEmpty()) return;
        if (hasBegun) Keep(rules.Balancing.maxLoadoutSave - 1);
        loadout.Sanitize();
        var brought = new LoadoutRetrieval
        {
            Index = _loadouts.Count, NameMap = map ?? "No Map Name", TimeDate = $"{now}", LoadoutInfoSave = loadout, Fate = LoadoutFate.AtStake,
        };
        _loadouts.Add(brought);
        OfLastRaid = brought;
    }

    /// The player has all that he wore.
    public void TryRemoveLast()
    {
        if (AtStake is { } returned) Remove(returned);
        OfLastRaid = null;
    }

    /// The player sets out for another raid before it is known what the last one leaves him.
    public void SetAside(string raid)
    {
        if (AtStake is { } left) (left.Raid, left.Fate) = (raid, LoadoutFate.SetAside);
    }

    /// It will be known now, or may still be this one. The program could have ended between this and the last save.
    public void TakeUp(string raid)
    {
        if (AtStake is { Raid: not "" } other && other.Raid != raid) SetAside(other.Raid);
        if (IsWaiting || _loadouts.Find(loadout => loadout.Fate == LoadoutFate.SetAside && loadout.Raid == raid) is not { } left) return;
        left.Fate = LoadoutFate.AtStake;
        OfLastRaid = left;
    }

    /// Nobody is asked any more about what was set aside.
    public void LoseSetAside()
    {
        foreach (var loadout in _loadouts)
        {
            if (loadout.Fate == LoadoutFate.SetAside) loadout.Fate = LoadoutFate.Lost;
        }
    }

    /// This is all that the player has in the raid now. What he had brought and isn't there may be somebody else's, if others `canTake` it: who
    /// leaves his gun for a better one where nobody else is has lost nothing. True if less is his than before.
    public bool Compare(IEnumerable<InventoryItem> there, bool canTake) => AtStake?.Compare(rules, there, canTake) == true;

    /// What was at stake is the player's again, backpack and all, without what he had given away.
    public InventoryItem[] TakeBack()
    {
        InventoryItem[] items = AtStake?.StillHis ?? [];
        TryRemoveLast();
        return items;
    }

    /// The player won't come back. If the program ended just after the raid had begun, nothing has made room yet.
    public void Lose()
    {
        AtStake?.Fate = LoadoutFate.Lost;
        Keep(rules.Balancing.maxLoadoutSave, lost: 1);
    }

    /// It can still be bought, and goes with the next raid. Not while one that was bought back makes room for it.
    public bool IsLastChance(LoadoutRetrieval loadout) =>
        !loadout.IsRetrived && _loadouts.Count >= rules.Balancing.maxLoadoutSave && GetCollectedLoadoutOrFirst() == loadout;

    public int GetTotalPrice(LoadoutRetrieval loadout) => loadout.GetItems().Sum(item => rules.Balancing.GetPriceShop(rules.ConfigOf(item)));

    /// What it takes, and how many gems if it takes any.
    public (LoadoutRetrieval.TypeCollect Type, int Gems) GetOffer(LoadoutRetrieval loadout)
    {
        if (loadout.IsRetrived) return (LoadoutRetrieval.TypeCollect.Collected, 0);
        if (loadout.IsFree) return (LoadoutRetrieval.TypeCollect.Free, 0);
        var price = GetTotalPrice(loadout);
        if (price <= rules.Balancing.MaxPriceForRewarded) return (LoadoutRetrieval.TypeCollect.Reward, 0);
        if (rules.Balancing.GetConvertValue(ResourceType.Gold, price, ResourceType.HardCurrency) is { } gems)
            return (LoadoutRetrieval.TypeCollect.HardCurrency, gems);
        rules.Complain($"No Convesion from {ResourceType.Gold} to {ResourceType.HardCurrency}");
        return (LoadoutRetrieval.TypeCollect.HardCurrency, 0);
    }

    /// Gives the items back. `pay` takes the gems, and says whether there were enough; an advertisement was seen before.
    public bool TryRetrieve(LoadoutRetrieval loadout, Func<int, bool> pay)
    {
        var (type, gems) = GetOffer(loadout);
        if (type == LoadoutRetrieval.TypeCollect.Collected || !All.Contains(loadout))
        {
            if (!_loadouts.Contains(loadout)) rules.Complain($"Loadout not found in list => {loadout.NameText}");
            return false;
        }

        if (type == LoadoutRetrieval.TypeCollect.HardCurrency && !pay(gems)) return false;
        loadout.Retrive(giveBack);
        return true;
    }

    /// Without the running raid's when the player would still have everything after a start of the program.
    public JsonArray ToSave(bool withRunning) => Unread.WriteAll(
        _loadouts.Where(loadout => withRunning || loadout.Fate != LoadoutFate.AtStake).Select(loadout => loadout.Save(rules)));

    public void FromSave(JsonNode? saved)
    {
        _loadouts.Clear();
        Unread.Clear();
        _loadouts.AddRange(Unread.ReadAll(saved, record => LoadoutRetrieval.Load(rules, record)));
        OfLastRaid = AtStake;
    }

    /// `lost`: so many of those stay in any case. Nothing undecided makes room, and the last kit could go before its player had seen the offer.
    private void Keep(int most, int lost = 0)
    {
        while (_loadouts.Count > most && All.Count() > lost) Remove(GetCollectedLoadoutOrFirst()!);
    }

    private LoadoutRetrieval? GetCollectedLoadoutOrFirst() =>
        All.FirstOrDefault(static loadout => loadout.IsRetrived || loadout.LoadoutInfoSave.IsEmpty()) ?? All.FirstOrDefault();

    private void Remove(LoadoutRetrieval loadout)
    {
        if (!_loadouts.Remove(loadout)) return;
        for (var i = 0; i < _loadouts.Count; i++) _loadouts[i].Index = i;
    }
}
