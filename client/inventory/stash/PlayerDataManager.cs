using System.Text.Json.Nodes;

namespace Draskel.Client;

/// <summary>Holds the player's belongings and looks, and lets the belongings know when a session begins and ends.</summary>
public sealed class PlayerDataManager : Manager<PlayerDataManager>
{
    private readonly Dictionary<ItemType, bool> _openedTabs = [];
    private bool _isNewcomer;

    public static Notice OnNewItemsUpdated { get; } = new();

    /// <summary>What the player wears at home may have changed.</summary>
    public static Notice OnWornChanged { get; } = new();

    public Belongings Belongings { get; } = new(GameAssets.Rules, static gold => ResourceManager.Instance!.Gold.Add(gold));
    public Stash Stash => Belongings.Stash;

    public LoadoutInfo LoadoutInfo => Belongings.LoadoutInfo;
    public CosmeticInfo CosmeticInfo { get; private set; } = new();

    /// <summary>The player has played the tutorial's raid.</summary>
    public bool PlayedFTUE { get; set; }

    /// <summary>What the player wears in the session, or on his way home from it.</summary>
    public static InventoryItem Worn(EquipmentSlotType slot) =>
        Instance?.Belongings.Won?[slot] ?? (Q.IsRunning ? EquipmentSlots.ItemOf(Q.FP, Q.Me, slot) : default);

    public void UpdateLoadoutInfo()
    {
        var worn = LoadoutInfo;
        foreach (var slot in LoadoutSlot.All.Where(static slot => slot.Property != ""))
            Tracking.SetUserProperty($"PLAY_loadout_{slot.Property}_current", ItemConfigs.ConfigOf(worn[slot.Slot])?.ItemId ?? slot.Nothing);
        OnWornChanged.Raise();
    }

    /// <summary>Reads the character's looks at home only: other sessions' frames may come from another machine.</summary>
    public void UpdateCosmeticInfo()
    {
        if (Q.IsRunning && Q.FP.RuntimeConfig.IsLobby && Q.FP.Exists(Q.Me)) CosmeticInfo = new(Q.Me, Q.FP);
    }

    public bool IsFirstTimeOpen(ItemType itemType)
    {
        _openedTabs.TryAdd(itemType, false);
        return !_openedTabs[itemType];
    }

    public void SetTabOpen(ItemType itemType)
    {
        if (!_openedTabs.ContainsKey(itemType)) LogTolvanhex.Game.Log($"First Time Tab {itemType} not found, creating new one");
        _openedTabs[itemType] = true;
    }

    /// <summary>Puts on the best items of a player who has only just begun and gets no lesson about it.</summary>
    public void DressNewcomer()
    {
        if (!_isNewcomer) return;
        _isNewcomer = false;
        var skills = SkillTreeManager.Instance!.UpgradeStats;
        foreach (var slot in LoadoutSlot.All.Where(slot => EquipmentSlots.IsUnlocked(skills, slot.Slot)))
        {
            if (!LoadoutInfo[slot.Slot].IsNull() || Stash.GetInventory(slot.ItemType) is not { InventoryItems.Count: > 0 } grid) continue;
            var best = grid.InventoryItems.MaxBy(static item => ItemConfigs.ConfigOf(item)!.Rarity);
            if (Belongings.TryWear(best, slot.Slot)) grid.RemoveItem(best);
        }
    }

    /// <summary>Prepares the belongings for a new session. Called before the session reads what the player brings.</summary>
    public void Enter(Game game)
    {
        var config = (RuntimeConfig)game.Context.Config;
        if (config.IsLobby)
        {
            Belongings.Enter(game, Belongings.SessionKind.Home);
            return;
        }
        var place = SessionRunner.Default?.Session is LocalSession ? null : MultiplayerManager.Instance!.Client?.ReconnectInformation;
        Belongings.Enter(game, config.GameMode is GameMode.Raid or GameMode.FTUE ? Belongings.SessionKind.Raid : Belongings.SessionKind.Match,
            RaidEndManager.Instance!.Enter(place));
        SaveManager.Instance?.TrySave();
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        LogTolvanhex.Game.Log("[Player Data Manager] - Register");
        Belongings.Sent += MultiplayerManager.IncrementCommandCounter;
        Belongings.Changed += UpdateLoadoutInfo;
        Stash.OnNewItemsUpdated += OnNewItemsUpdated.Raise;
        SaveManager.Keep(this, "Loadout", Belongings.SaveLoadout, Belongings.ReadLoadout, () => LoadoutInfo.Unread.Count);
        SaveManager.Keep(this, "LoadoutBackpack", Belongings.SaveBackpack, Belongings.ReadBackpack, () => Belongings.UnreadCount);
        SaveManager.Keep(this, "Cosmetic", WriteLooks, ReadLooks);
        SaveManager.Keep(this, "Stash", Stash.ToSave, ReadStash, () => Stash.UnreadCount);
        SaveManager.OnLoadComplete.Subscribe(this, _ => AddOutfits());
        SaveManager.Keep(this, "CheckOpenTab", WriteTabs, ReadTabs);
        SaveManager.Keep(this, "PlayedFTUERaid", () => PlayedFTUE ? 1 : 0, saved => PlayedFTUE = (int?)saved == 1);
    }

    protected override void OnDestroyed() => LogTolvanhex.Game.Log("[Player Data Manager] - UnRegister");

    protected override void OnSimulated(Game game)
    {
        if (Belongings.Step()) SaveManager.Instance?.TrySave();
    }

    protected override void OnResynced(Game game) => Belongings.ForgetPendingCommands();

    /// <summary>Lets the belongings know that the session has ended. If the player left on purpose, what he keeps was settled before.</summary>
    protected override void OnGameDestroyed(Game game) => Belongings.Leave();

    private JsonObject WriteLooks()
    {
        UpdateCosmeticInfo();
        return CosmeticInfo.ToSave();
    }

    private void ReadLooks(JsonNode? saved)
    {
        CosmeticInfo = new();
        if (saved != null) CosmeticInfo.FromSave(saved.AsObject());
    }

    private void ReadStash(JsonNode? saved)
    {
        if (saved != null)
        {
            Stash.FromSave(saved);
            return;
        }

        var start = Content.Asset<StartContent>("start");
        var items = GameAssets.Rules.Catalogue;
        _isNewcomer = true;
        Stash.Initialize();
        if (LoadoutInfo.Outfit.IsNull()) Belongings.TryWear(items.GetInventoryItem(start.Outfit), EquipmentSlotType.Outfit);
        AddOutfits();
        Stash.AddInventoryItems(start.StarterItems.Select(items.GetInventoryItem));
    }

    /// <summary>Gives the player all outfits that he lacks. Everybody has them all, also those that are newer than his save. Outfits that lie in the backpack of an
    /// unfinished raid may still come home.</summary>
    private void AddOutfits()
    {
        InventoryItem[] own = [.. LoadoutInfo.Items, .. Stash.Items, .. Belongings.Raids.SelectMany(static raid => raid.Kit?.Items ?? [])];
        Stash.AddInventoryItems(GameAssets.Rules.Catalogue.GetItemsOfType(ItemType.Outfit)
            .Where(outfit => !Array.Exists(own, item => item.Config.Id == outfit.Id)).Select(static outfit => ItemDatabase.Make(outfit)));
    }

    private JsonArray WriteTabs() =>
        new([.. _openedTabs.Select(tab => new JsonObject { ["ItemType"] = (int)tab.Key, ["AlreadyOpen"] = tab.Value ? 1 : 0 })]);

    private void ReadTabs(JsonNode? saved)
    {
        _openedTabs.Clear();
        foreach (var tab in saved?.AsArray() ?? []) _openedTabs[(ItemType)((int?)tab!["ItemType"] ?? 0)] = (int?)tab["AlreadyOpen"] == 1;
    }
}
