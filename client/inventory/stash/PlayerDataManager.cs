using System.Text.Json.Nodes;

namespace Draskel.Client;

/// The player's things and looks between raids.
public sealed class PlayerDataManager : Manager<PlayerDataManager>
{
    readonly Dictionary<ItemType, bool> openedTabs = [];

    public Stash Stash { get; } = new();
    public LoadoutInfo LoadoutInfo { get; private set; } = new();
    public CosmeticInfo CosmeticInfo { get; private set; } = new();

    /// Has played the tutorial's raid.
    public bool PlayedFTUE { get; set; }

    /// What new players begin with: worn as far as there are slots for it.
    public IReadOnlyList<string> StarterItems { get; init; } = [];

    /// Whoever has no weapon gets this one.
    public string FreeWeapon { get; init; } = "pistol_basic";

    public void UpdateLoadoutInfo()
    {
        if (Q.IsRunning && Q.FP.Exists(Q.Me)) LoadoutInfo = new(Q.Me, Q.FP);
        foreach (var (property, item, none) in new[]
        {
            ("weapon", LoadoutInfo.weapon, "No_Weapon"), ("armor", LoadoutInfo.armor, "No_Armor"),
            ("gear1", LoadoutInfo.passiveItem_1, "No_Gear_1"), ("gear2", LoadoutInfo.passiveItem_2, "No_Gear_2"),
            ("action1", LoadoutInfo.quickActionItem_1, "No_QAI_1"), ("action2", LoadoutInfo.quickActionItem_2, "No_QAI_2"),
        }) Tracking.SetUserProperty($"PLAY_loadout_{property}_current", ItemRecord.ConfigOf(item)?.ID ?? none);
    }

    public void UpdateCosmeticInfo()
    {
        if (Q.IsRunning && Q.FP.Exists(Q.Me)) CosmeticInfo = new(Q.Me, Q.FP);
    }

    public bool IsFirstTimeOpen(ItemType itemType)
    {
        openedTabs.TryAdd(itemType, false);
        return !openedTabs[itemType];
    }

    public void SetTabOpen(ItemType itemType)
    {
        if (!openedTabs.ContainsKey(itemType)) LogTolvanhex.Game.Log($"First Time Tab {itemType} not found, creating new one");
        openedTabs[itemType] = true;
    }

    /// Fills what is empty from the stash, the best first.
    public void Prepare()
    {
        var info = LoadoutInfo;
        Fill(ref info.weapon, ItemType.Weapon);
        Fill(ref info.armor, ItemType.Armor);
        Fill(ref info.quickActionItem_1, ItemType.QuickActionItem);
        Fill(ref info.quickActionItem_2, ItemType.QuickActionItem);
        Fill(ref info.passiveItem_1, ItemType.Passive);
        Fill(ref info.passiveItem_2, ItemType.Passive);
        Fill(ref info.outfit, ItemType.Outfit);
        if (info.weapon.IsNull()) info.weapon = ItemRecord.Make(GameAssets.Find<ItemConfig>(FreeWeapon));
    }

    /// Home again: the bag is emptied into the stash.
    public void Unpack()
    {
        Stash.AddInventoryItems(LoadoutInfo.backpack);
        LoadoutInfo.backpack = [];
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        SaveManager.OnLoad.Subscribe(this, Read);
        SaveManager.OnSave += Write;
        MultiplayerManager.OnGameStarted.Subscribe(this, Stash.SanitizeInstanceIDs);
        MultiplayerManager.OnDisconnectedEvent.Subscribe(this, Stash.SanitizeInstanceIDs);
        LogTolvanhex.Game.Log("[Player Data Manager] - Register");
    }

    protected override void OnDestroyed()
    {
        SaveManager.OnSave -= Write;
        LogTolvanhex.Game.Log("[Player Data Manager] - UnRegister");
    }

    void Fill(ref InventoryItem slot, ItemType type)
    {
        if (!slot.IsNull()) return;
        var best = -1;
        for (var i = 0; i < Stash.Items.Count; i++)
            if (ItemRecord.ConfigOf(Stash.Items[i]) is { } item && item.ItemType == type
                && (best < 0 || item.Rarity > ItemRecord.ConfigOf(Stash.Items[best])!.Rarity)) best = i;
        if (best < 0) return;
        slot = Stash.Items[best];
        Stash.Items.RemoveAt(best);
    }

    void Write(SaveObject save)
    {
        // What the session says now. Between two sessions, what the next one will begin with: it has left the stash already.
        if (Q.IsRunning && Q.FP.Exists(Q.Me)) (LoadoutInfo, CosmeticInfo) = (new(Q.Me, Q.FP), new(Q.Me, Q.FP));
        save.Save["Loadout"] = LoadoutInfo.ToSave();
        save.Save["Cosmetic"] = CosmeticInfo.ToSave();
        save.Save["Stash"] = Stash.ToSave();
        save.Save["CheckOpenTab"] = new JsonArray([.. openedTabs.Select(tab =>
            new JsonObject { ["ItemType"] = (int)tab.Key, ["AlreadyOpen"] = tab.Value ? 1 : 0 })]);
        save.Save["PlayedFTUERaid"] = PlayedFTUE ? 1 : 0;
    }

    void Read(SaveObject save)
    {
        try
        {
            (LoadoutInfo, CosmeticInfo) = (new(), new());
            if (save.Save["Loadout"] is JsonObject loadout) LoadoutInfo.FromSave(loadout);
            if (save.Save["Cosmetic"] is JsonObject looks) CosmeticInfo.FromSave(looks);
            if (save.Save["Stash"] is JsonArray stash) Stash.FromSave(stash);
            else Stash.AddInventoryItems(StarterItems.Select(name => ItemRecord.Make(GameAssets.Find<ItemConfig>(name))));
        }
        catch (Exception e)
        {
            Log.Error($"Error Load Player Data: {e.Message}");
        }

        PlayedFTUE = (int?)save.Save["PlayedFTUERaid"] == 1;
        openedTabs.Clear();
        foreach (var tab in save.Save["CheckOpenTab"] as JsonArray ?? [])
            openedTabs[(ItemType)((int?)tab!["ItemType"] ?? 0)] = (int?)tab["AlreadyOpen"] == 1;
    }
}
