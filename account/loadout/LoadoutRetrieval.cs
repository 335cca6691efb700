using System.Text.Json.Nodes;

namespace Draskel.Accounts;

/// A loadout that went into a raid. If its player doesn't come back, he can buy it back once.
public sealed class LoadoutRetrieval
{
    /// What it takes to get it back. Nothing is sold for gold yet.
    public enum TypeCollect { Reward = 0, HardCurrency = 1, Gold = 2, Collected = 3, Free = 4 }

    public event Action? OnRetrieve;

    /// Its place among the others.
    public int Index { get; internal set; }
    public string NameText => $"Loadout {Index}";
    public string NameMap { get; internal init; } = "No Map Name";
    public string TimeDate { get; internal init; } = "";
    public bool IsRetrived { get; private set; }
    public bool IsFree { get; private init; }
    public LoadoutInfo LoadoutInfoSave { get; internal init; } = new();

    /// Nobody has said yet whether it is lost.
    public bool IsUndecided => Fate != LoadoutFate.Lost;

    internal LoadoutFate Fate { get; set; }

    /// The raid's own name. Only for what was set aside.
    internal string Raid { get; set; } = "";

    /// What is sold and comes back: neither the outfit, which nobody loses, nor the backpack.
    public InventoryItem[] GetItems() => [.. LoadoutInfoSave.Gear];

    /// Of all that he had brought. None: nobody has looked yet, and it is everything.
    private InventoryItem[]? _stillHis;

    internal InventoryItem[] StillHis => _stillHis ?? [.. LoadoutInfoSave.Losable];

    /// Sessions give numbers of their own: of two things that look alike it doesn't matter which one has gone.
    internal bool Compare(Rulebook rules, IEnumerable<InventoryItem> there, bool canTake)
    {
        var (before, with) = (StillHis, Find(rules, LoadoutInfoSave.Losable, there)[true].ToArray());
        _stillHis = canTake ? with : [.. with, .. Find(rules, before, with)[false]];
        return _stillHis.Length < before.Length;
    }

    /// What is still his, where he had it.
    internal LoadoutInfo FindRest(Rulebook rules)
    {
        var (rest, gone) = (LoadoutInfoSave.Copy(), Find(rules, LoadoutInfoSave.Losable, StillHis)[false].Select(static item => item.InstanceID).ToHashSet());
        foreach (var slot in LoadoutSlot.All)
        {
            if (gone.Contains(rest[slot.Slot].InstanceID)) rest[slot.Slot] = default;
        }

        rest.backpack = [.. rest.backpack.Where(item => !gone.Contains(item.InstanceID))];
        return rest;
    }

    /// The items by whether they are there.
    private static ILookup<bool, InventoryItem> Find(Rulebook rules, IEnumerable<InventoryItem> items, IEnumerable<InventoryItem> there)
    {
        var left = there.Select(Kind).ToList();
        return items.ToLookup(item => left.Remove(Kind(item)));

        (AssetRefItemConfig, int?) Kind(InventoryItem item) => (item.Config, rules.ConfigOf(item) is { } config ? ItemLevels.LevelOf(item, config) : null);
    }

    internal static LoadoutRetrieval Load(Rulebook rules, JsonNode saved)
    {
        var loadout = new LoadoutInfo();
        loadout.FromSave(rules, saved["LoadoutInfoSave"]!.AsObject());
        return new()
        {
            _stillHis = (saved["StillHis"] as JsonArray)?.Select(record => ItemRecord.TryRead(rules, record, out var item) ? item : default)
                .Where(item => !item.IsNull()).ToArray(),
            Index = (int)saved["Index"]!, NameMap = (string)saved["NameMap"]!, TimeDate = (string)saved["TimeDate"]!,
            Raid = (string?)saved["Raid"] ?? "",
            Fate = (bool?)saved["IsRunning"] == true ? LoadoutFate.AtStake : (bool?)saved["IsSetAside"] == true ? LoadoutFate.SetAside : LoadoutFate.Lost,
            IsFree = (bool?)saved["IsFree"] ?? false, IsRetrived = (bool?)saved["IsRetrived"] ?? false, LoadoutInfoSave = loadout,
        };
    }

    /// While it is undecided he may still get all of it back, and not only what is sold.
    internal JsonObject Save(Rulebook rules)
    {
        var saved = new JsonObject
        {
            ["Index"] = Index, ["NameMap"] = NameMap, ["TimeDate"] = TimeDate, ["nameText"] = NameText, ["IsRetrived"] = IsRetrived,
            ["LoadoutInfoSave"] = LoadoutInfoSave.ToSave(rules, withBackpack: IsUndecided), ["IsFree"] = IsFree,
        };
        if (Fate == LoadoutFate.AtStake) saved["IsRunning"] = true;
        if (Fate == LoadoutFate.SetAside) (saved["Raid"], saved["IsSetAside"]) = (Raid, true);
        if (IsUndecided && _stillHis != null) saved["StillHis"] = new JsonArray([.. _stillHis.Select(item => ItemRecord.Write(rules, item))]);
        return saved;
    }

    internal void Retrive(Action<LoadoutInfo> giveBack)
    {
        IsRetrived = true;
        giveBack(LoadoutInfoSave);
        OnRetrieve?.Invoke();
    }
}
