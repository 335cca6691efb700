using System.Text.Json.Nodes;
using Draskel.Client.Playing;
using Draskel.Engine;
using Draskel.Lockstep;
using Draskel.Online;
using Draskel.Simulation;

namespace Draskel.Client.Gallery.Samples;

/// <summary>Shows a player's belongings in the real game: on one of his screens at the headquarters, or in his backpack during a raid.</summary>
internal sealed class Belongings(Func<IEnumerable<Wait>> script) : Component
{
    [Scene("look/stash")]
    private static Node Stash() => Of(static () =>
    {
        Wear(EquipmentSlotType.Weapon, "rifle", level: 2);
        Wear(EquipmentSlotType.Armor, "exo", level: 1);
        Wear(EquipmentSlotType.Passive1, "dasher_boots");
        Wear(EquipmentSlotType.Action1, "grenade");
        Give("shotgun", "pistol", "smg", "laser", "sniper", "machete", "burst_rifle", "vest", "plate", "runner", "bandage", "turret_kit");
        BuildingsManager.Instance!.Buildings.SetStateBuilding(BuildingsManager.BuildingShopId, Building.BuildingState.Open);
        UIManager.Instance!.ShowPopup<PlayerStashScreen>();
        return [];
    });

    /// <summary>The menu that opens when the player presses the right mouse button on an item.</summary>
    [Scene("look/item-menu")]
    private static Node Menu() => OnWeapon(static tile => InventoryHandler.Instance!.ShowContextMenu(tile));

    [Scene("look/upgrade")]
    private static Node Upgrade() => OnWeapon(static tile =>
    {
        ResourceManager.Instance!.Scraps.Add(100);
        var screen = UIManager.Instance!.GetScreen<UpgradeScreen>()!;
        screen.Setup(tile);
        screen.Show();
    });

    [Scene("look/money")]
    private static Node Money() => Of(static () =>
    {
        UIManager.Instance!.ShowPopup<CurrencyShopScreen>();
        return [];
    });

    [Scene("look/item")]
    private static Node Item() => Of(static () =>
    {
        ItemDetailView.OnCloserLook.Raise(ItemConfigs.Make(GameAssets.Find<ItemConfig>("laser")));
        return [];
    });

    private static Node OnWeapon(Action<InventoryItemView> act)
    {
        return Of(Script);

        IEnumerable<Wait> Script()
        {
            Give("shotgun", "pistol", "laser", "machete");
            UIManager.Instance!.ShowPopup<PlayerStashScreen>();
            yield return Wait.Seconds(.5f);
            act(Scenes.FindAll<InventoryItemView>().First(static tile => tile.Config.ItemId == "laser"));
        }
    }

    [Scene("look/customise")]
    private static Node Looks() => Of(static () =>
    {
        for (var i = 2; i <= 8; i++) Give($"outfit_{i}");
        UIManager.Instance!.ShowPopup<PlayerCustomizationScreen>();
        return [];
    });

    /// <summary>The player has got more items than the stash can hold.</summary>
    [Scene("look/nospace")]
    private static Node Overflow() => Of(static () =>
    {
        for (var i = 0; i < 12; i++) Give("sniper", "shotgun");
        Give("smg", "bandage");
        return [];
    });

    [Scene("look/retrieval")]
    private static Node Lost() => Of(static () =>
    {
        Lose("mode_desert", ("arc_gun", EquipmentSlotType.Weapon), ("exo", EquipmentSlotType.Armor), ("cloak", EquipmentSlotType.Action1),
            ("heal_kit", EquipmentSlotType.Action2), ("spawner", EquipmentSlotType.Passive1), ("defibrillator", EquipmentSlotType.Passive2));
        Lose("mode_apo", ("launcher", EquipmentSlotType.Weapon), ("plate", EquipmentSlotType.Armor), ("turret_kit", EquipmentSlotType.Action1));
        Lose("mode_rome", ("smg", EquipmentSlotType.Weapon), ("bandage", EquipmentSlotType.Action1));
        Leave("mode_constru", ("laser", EquipmentSlotType.Weapon), ("vest", EquipmentSlotType.Armor));
        UIManager.Instance!.ShowPopup<LoadoutRetrievalScreen>();
        return [];
    });

    /// <summary>Adds an unfinished raid whose server doesn't answer. The player's kit with these items is still in it.</summary>
    private static void Leave(string map, params IEnumerable<(string Id, EquipmentSlotType Slot)> items) =>
        PlayerDataManager.Instance!.Belongings.ReadRaids(new JsonArray(new JsonObject
        {
            ["Mode"] = map,
            ["Place"] = new ReconnectInformation("ada", default, "ada.example", 5055, "", "").Write(),
            ["Since"] = DateTime.Now,
            ["HasBegun"] = true,
            ["IsGivenUp"] = false,
            ["Paid"] = 0,
            ["Kit"] = Kit(items).ToSave(GameAssets.Rules, withBackpack: true),
        }));

    private static void Lose(string map, params IEnumerable<(string Id, EquipmentSlotType Slot)> items) =>
        LoadoutRetrievalManager.Instance!.Loadouts.Add(Kit(items), map, DateTime.Now);

    private static LoadoutInfo Kit(IEnumerable<(string Id, EquipmentSlotType Slot)> items) =>
        new(items.Select(static item => (item.Slot, ItemConfigs.Make(GameAssets.Find<ItemConfig>(item.Id)))));

    /// <summary>The backpack, beside a crate that is still being searched. The raid goes on behind it.</summary>
    [Scene("look/bag")]
    private static Node Bag() => Showground.Of(static stage =>
    {
        Execute("smg", "ring", "plate", "bandage");
        Wear(EquipmentSlotType.Armor, "vest");
        Wear(EquipmentSlotType.Passive1, "dasher_boots");
        Wear(EquipmentSlotType.Action1, "heal_kit");
        var crate = stage.Put("box_crate", 0, 1.2f, "burst_rifle", "pills", "painting", "pistol", "smoke", "statue");
        return [Wait.Seconds(.5f), Use(stage, crate), Wait.Seconds(3)];
    });

    /// <summary>The backpack of a player who has learnt all skills that enlarge it.</summary>
    [Scene("look/bag-largest")]
    private static Node LargestBag() => Showground.Of(static stage =>
    {
        ref var me = ref Q.FV.Ref<PlayerCharacter>(Q.Me);
        me.UpgradeStatsData = new() { BackpackSlotModifier = 8, PocketSlotUnlock = 3 };
        me.ApplyUpgradeSkillTree(Q.FV, Q.Me);
        Execute("smg", "ring", "plate", "bandage", "exo", "shotgun", "pills");
        return [Wait.Seconds(.5f), Use(stage, stage.Put("box_crate", 0, 1.2f, "burst_rifle", "pills")), Wait.Seconds(3)];
    });

    /// <summary>Compares a weapon on the ground with the one in hand.</summary>
    [Scene("look/weapons-compared")]
    private static Node Compared() => Found(static (item, pickable) =>
    {
        var screen = UIManager.Instance!.GetScreen<WeaponSwitchScreen>()!;
        screen.Setup(item, pickable);
        screen.Show();
    });

    /// <summary>The player has found a weapon, and his backpack is full.</summary>
    [Scene("look/bag-full")]
    private static Node Full() => Found(static (item, pickable) =>
    {
        Execute("plate", "vest", "smg", "shotgun", "ring");
        UIManager.Instance!.GetScreen<InventoryScreen>()!.MakeRoomFor(item, pickable);
    });

    private static Node Found(Action<InventoryItem, EntityHandle> act)
    {
        return Showground.Of(Script);

        IEnumerable<Wait> Script(TestRaidSetup stage)
        {
            InventorySystem.Drop(Q.FV, Q.Me, ItemConfigs.Make(GameAssets.Find<ItemConfig>("burst_rifle")));
            yield return Wait.Seconds(2);
            foreach (var pickable in Q.FP.Each<Pickable>()) act(Q.FP.Ref<Pickable>(pickable).InventoryItem, pickable);
        }
    }

    private static Wait Use(TestRaidSetup stage, EntityHandle thing)
    {
        stage.Use(thing);
        return Wait.Frame;
    }

    private static void Execute(params ReadOnlySpan<string> items)
    {
        foreach (var id in items)
        {
            var item = ItemConfigs.Make(GameAssets.Find<ItemConfig>(id));
            Q.FV.Ref<Inventory>(Q.Me).AddWhole(Q.FV, ref item);
        }
    }

    public static void Give(params ReadOnlySpan<string> items)
    {
        foreach (var id in items) PlayerDataManager.Instance!.Stash.AddInventoryItems([ItemConfigs.Make(GameAssets.Find<ItemConfig>(id))]);
    }

    public static void Wear(EquipmentSlotType slot, string id, int level = 0)
    {
        var item = ItemConfigs.Make(GameAssets.Find<ItemConfig>(id));
        if (item.Type == ItemType.Armor) item.Data.Armor.Level = (ushort)level;
        else if (item.Type == ItemType.Weapon) item.Data.Weapon.Level = (ushort)level;
        MultiplayerManager.Send(new RemoveEquippedItemCommand { Owner = Q.Me, SlotType = slot });
        MultiplayerManager.Send(new EquipNewInventoryItemCommand { Owner = Q.Me, SlotType = slot, InventoryItem = item });
    }

    private static Node Of(Func<IEnumerable<Wait>> script) => new() { new Node("Belongings") { new Belongings(script) } };

    protected override void OnStarted()
    {
        Scenes.KeepAlive(Node);
        SelfPlaySetup.Begin("belongings");
        Scenes.Load(GameScenes.Start);
        Run(Play());
    }

    private IEnumerator<Wait> Play()
    {
        yield return Wait.Until(static () => Q.IsRunning && Q.FP.Exists(Q.Me));
        yield return Wait.Seconds(1);
        foreach (var step in script()) yield return step;
    }
}
