using System.Text.Json.Nodes;

namespace Draskel.Accounts;

/// <summary>A loadout that was lost in a raid, and that its player can buy back once. It can also be one that is still in an unfinished raid.</summary>
public sealed class LoadoutRetrieval
{
    /// <summary>How the player can get the loadout back. No loadout costs gold yet.</summary>
    public enum TypeCollect { Reward = 0, HardCurrency = 1, Gold = 2, Collected = 3, Free = 4, Awaited = 5 }

    public event Action? OnRetrieve;

    /// <summary>The loadout's place in the list of lost loadouts.</summary>
    public int Index { get; internal set; }
    public string NameText => $"Loadout {Index}";
    public string NameMap { get; internal init; } = "No Map Name";
    public string TimeDate { get; internal init; } = "";
    public bool IsRetrieved { get; private set; }
    public bool IsFree { get; private init; }

    /// <summary>The unfinished raid in which the loadout still is. Null: it is lost.</summary>
    public UnfinishedRaid? Raid { get; internal init; }
    public LoadoutInfo LoadoutInfoSave { get; internal init; } = new();

    /// <summary>The items that the player gets back. Those in the backpack are among them only if the loadout is free. The outfit is never lost.</summary>
    public InventoryItem[] GetItems() => [.. IsFree ? LoadoutInfoSave.Losable : LoadoutInfoSave.Gear];

    internal static LoadoutRetrieval Load(RuleContext rules, JsonNode saved)
    {
        var loadout = new LoadoutInfo();
        loadout.FromSave(rules, saved["LoadoutInfoSave"]!.AsObject());
        return new()
        {
            Index = (int)saved["Index"]!, NameMap = (string)saved["NameMap"]!, TimeDate = (string)saved["TimeDate"]!,

            // Older games also kept loadouts here while they were still in a raid. The player gets these back for free, whether they were lost or not.
            IsFree = (bool?)saved["IsFree"] == true || saved["IsRunning"] != null || saved["IsSetAside"] != null,
            IsRetrieved = (bool?)saved["IsRetrived"] ?? false, LoadoutInfoSave = loadout,
        };
    }

    /// <summary>"IsRetrived" is misspelt in all saves, and has to stay: with another name, players could take loadouts a second time that they have back
    /// already.</summary>
    internal JsonObject Save(RuleContext rules) => new()
    {
        ["Index"] = Index, ["NameMap"] = NameMap, ["TimeDate"] = TimeDate, ["nameText"] = NameText, ["IsRetrived"] = IsRetrieved,
        ["LoadoutInfoSave"] = LoadoutInfoSave.ToSave(rules, withBackpack: IsFree), ["IsFree"] = IsFree,
    };

    internal void Retrieve(Action<LoadoutRetrieval> giveBack)
    {
        IsRetrieved = true;
        giveBack(this);
        OnRetrieve?.Invoke();
    }
}
