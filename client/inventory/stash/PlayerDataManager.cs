using System.Text.Json.Nodes;

namespace Draskel.Client;

/// The player's things and looks between raids.
public sealed class PlayerDataManager : Manager<PlayerDataManager>
{
    readonly Dictionary<ItemType, bool> openedTabs = [];

    public Stash Stash { get; } = new(GameAssets.Rules, static gold => ResourceManager.Instance!.gold.Add(gold));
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
        Capture();
        foreach (var slot in LoadoutSlot.All.Where(static slot => slot.Property != ""))
            Tracking.SetUserProperty($"PLAY_loadout_{slot.Property}_current", ItemRecord.ConfigOf(LoadoutInfo[slot.Slot])?.ID ?? slot.Nothing);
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

    /// Where a new item would go.
    public static bool CanEquipItem(in InventoryItem item, out EquipmentSlotType slot)
    {
        slot = EquipmentSlotType.All;
        if (!Q.IsRunning || ItemRecord.ConfigOf(item) is not { } config) return false;
        foreach (var place in LoadoutSlot.For(config.ItemType))
        {
            if (!EquipmentSlots.ItemOf(Q.FP, Q.Me, place.Slot).IsNull()) continue;
            slot = place.Slot;
            return true;
        }
        return false;
    }

    /// Fills what is empty from the stash, the best first.
    public void Prepare()
    {
        foreach (var slot in LoadoutSlot.All)
        {
            if (!LoadoutInfo[slot.Slot].IsNull() || Stash.GetInventory(slot.ItemType) is not { InventoryItems.Count: > 0 } grid) continue;
            LoadoutInfo[slot.Slot] = grid.InventoryItems.MaxBy(static item => ItemRecord.ConfigOf(item)!.Rarity);
            grid.RemoveItem(LoadoutInfo[slot.Slot]);
        }
        if (LoadoutInfo.weapon.IsNull()) LoadoutInfo[EquipmentSlotType.Weapon] = ItemRecord.Make(GameAssets.Find<ItemConfig>(FreeWeapon));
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
        SaveManager.Keep(this, "Loadout", WriteLoadout, ReadLoadout, () => LoadoutInfo.Unread.Count);
        SaveManager.Keep(this, "Cosmetic", WriteLooks, ReadLooks);
        SaveManager.Keep(this, "Stash", Stash.ToSave, ReadStash, () => Stash.UnreadCount);
        SaveManager.Keep(this, "CheckOpenTab", WriteTabs, ReadTabs);
        SaveManager.Keep(this, "PlayedFTUERaid", () => PlayedFTUE ? 1 : 0, saved => PlayedFTUE = (int?)saved == 1);
    }

    protected override void OnDestroyed() => LogTolvanhex.Game.Log("[Player Data Manager] - UnRegister");

    static IEnumerable<InventoryItem> StarterItems =>
        Content.Asset<StartContent>("start").StarterItems.Select(static name => ItemRecord.Make(GameAssets.Find<ItemConfig>(name)));

    void Capture()
    {
        if (Q.IsRunning && Q.FP.Exists(Q.Me)) LoadoutInfo = new(Q.Me, Q.FP) { Unread = LoadoutInfo.Unread };
    }

    /// What the session says now. Between two sessions, what the next one will begin with: it has left the stash already.
    JsonObject WriteLoadout()
    {
        Capture();
        return LoadoutInfo.ToSave(GameAssets.Rules);
    }

    void ReadLoadout(JsonNode? saved)
    {
        LoadoutInfo = new();
        LoadoutInfo.FromSave(GameAssets.Rules, saved);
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
        Stash.Initialize();
        if (saved != null) Stash.FromSave(saved);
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
