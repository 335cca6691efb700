using System.Text.Json.Nodes;

namespace Draskel.Client;

/// The player's things and looks between raids.
public sealed class PlayerDataManager : Manager<PlayerDataManager>
{
    readonly Dictionary<ItemType, bool> openedTabs = [];

    // Also what was worn: its slot may be needed before a version comes that knows it.
    readonly UnreadRecords unread = new();

    public Stash Stash { get; } = new();
    public LoadoutInfo LoadoutInfo { get; private set; } = new();
    public CosmeticInfo CosmeticInfo { get; private set; } = new();

    /// From the last raid. It's in the stash, or was turned into gold.
    public IReadOnlyList<InventoryItem> CarriedOut { get; private set; } = [];

    /// Has played the tutorial's raid.
    public bool PlayedFTUE { get; set; }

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

    /// As soon as the helicopter has left with the player: whatever happens now, his things are at home.
    /// The session gives them up, or they could still be dropped for others.
    public void CarryOut(Frame verified)
    {
        List<InventoryItem> items = [];
        Take(Q.Me);
        if (verified.TryGet(Q.Me, out PlayerCharacter me)) Take(me.PocketSlots);
        Stash.AddInventoryItems(CarriedOut = items);

        void Take(EntityHandle owner)
        {
            if (!verified.TryGet(owner, out Inventory grid)) return;
            foreach (ref var item in verified.Heap.List(grid.InventoryItems))
            {
                items.Add(item);
                MultiplayerManager.Send(new RemoveInventoryItemCommand { Owner = owner, InstanceID = item.InstanceID });
            }
        }
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        MultiplayerManager.OnGameStarted.Subscribe(this, () => CarriedOut = []);
        MultiplayerManager.OnGameStarted.Subscribe(this, Stash.SanitizeInstanceIDs);
        MultiplayerManager.OnDisconnectedEvent.Subscribe(this, Stash.SanitizeInstanceIDs);
        LogTolvanhex.Game.Log("[Player Data Manager] - Register");
        SaveManager.Keep(this, "Loadout", WriteLoadout, ReadLoadout);
        SaveManager.Keep(this, "Cosmetic", WriteLooks, ReadLooks);
        SaveManager.Keep(this, "Stash", () => Stash.ToSave(unread), ReadStash, () => unread.Count);
        SaveManager.Keep(this, "CheckOpenTab", WriteTabs, ReadTabs);
        SaveManager.Keep(this, "PlayedFTUERaid", () => PlayedFTUE ? 1 : 0, saved => PlayedFTUE = (int?)saved == 1);
    }

    protected override void OnDestroyed() => LogTolvanhex.Game.Log("[Player Data Manager] - UnRegister");

    static IEnumerable<InventoryItem> StarterItems =>
        Content.Asset<StartContent>("start").StarterItems.Select(static name => ItemRecord.Make(GameAssets.Find<ItemConfig>(name)));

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

    /// What the session says now. Between two sessions, what the next one will begin with: it has left the stash already.
    JsonObject WriteLoadout()
    {
        if (Q.IsRunning && Q.FP.Exists(Q.Me)) LoadoutInfo = new(Q.Me, Q.FP);
        return LoadoutInfo.ToSave();
    }

    void ReadLoadout(JsonNode? saved)
    {
        unread.Clear();
        LoadoutInfo = new();
        LoadoutInfo.FromSave(saved, unread);
    }

    JsonObject WriteLooks()
    {
        UpdateCosmeticInfo();
        return CosmeticInfo.ToSave();
    }

    void ReadLooks(JsonNode? saved)
    {
        CosmeticInfo = new();
        if (saved != null) CosmeticInfo.FromSave(saved.AsObject());
    }

    void ReadStash(JsonNode? saved)
    {
        Stash.Items.Clear();
        if (saved != null) Stash.FromSave(saved, unread);
        else Stash.AddInventoryItems(StarterItems);
    }

    JsonArray WriteTabs() =>
        new([.. openedTabs.Select(tab => new JsonObject { ["ItemType"] = (int)tab.Key, ["AlreadyOpen"] = tab.Value ? 1 : 0 })]);

    void ReadTabs(JsonNode? saved)
    {
        openedTabs.Clear();
        foreach (var tab in saved?.AsArray() ?? []) openedTabs[(ItemType)((int?)tab!["ItemType"] ?? 0)] = (int?)tab["AlreadyOpen"] == 1;
    }
}
