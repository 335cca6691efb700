using System.Text.Json.Nodes;
using Draskel.Trials.Moves;

namespace Draskel.Accounts.Tests;

/// <summary>What a player owns while sessions begin and end, and the program may end at any moment.</summary>
public sealed class BelongingsTests : IDisposable
{
    private PlayedAccount _player = New();

    private Stash Stash => _player.Belongings.Stash;
    private string Worn => Names(new LoadoutInfo(_player.Character, _player.Frame).Items);
    private string AtHome => Names(Stash.Items);

    public void Dispose() => _player.Dispose();

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(6003)]
    public void Whatever_a_player_does_and_whenever_the_game_ends_nothing_is_lost_or_doubled(int seed)
    {
        using var trial = new ItemMoveTrial(GameData.Assets, seed);
        while (trial.Moves < 3000) Assert.Null(trial.Move());
        Assert.Equal(15, trial.Restarts);
    }

    [Fact]
    public void What_is_put_on_in_the_last_moment_is_worn_after_a_restart_and_in_the_raid()
    {
        Live("pistol_basic", "rifle", "vest");
        _player.Belongings.EquipBest(EquipmentSlotType.Weapon, EquipmentSlotType.Armor);
        Assert.Equal(("", "pistol_basic"), (Worn, AtHome));

        var save = _player.Save();
        _player.Enter(Belongings.SessionKind.Raid, 1);
        Assert.Equal("rifle vest", Worn);

        Restart(save);
        Assert.Equal(("rifle vest", "pistol_basic"), (Worn, AtHome));
    }

    [Fact]
    public void The_gun_that_everybody_has_for_nothing_makes_room_for_a_better_one()
    {
        Live("pistol_basic");
        _player.Belongings.EquipBest(EquipmentSlotType.Weapon);
        _player.Step(3);
        Stash.Keep([GameData.Item("rifle")]);
        _player.Belongings.EquipBest(EquipmentSlotType.Weapon);
        _player.Step(3);
        Assert.Equal(("rifle", "pistol_basic"), (Worn, AtHome));

        Stash.Keep([GameData.Item("sniper")]);
        Assert.Empty(_player.Belongings.EquipBest(EquipmentSlotType.Weapon));
    }

    [Theory]
    [InlineData("pistol", "rifle", 0, "rifle")]
    [InlineData("smg", "pistol", 1, "smg")]
    [InlineData("rifle", "pistol", 2, "pistol")]
    [InlineData("harpoon", "lmg", 0, "lmg")]   // it has to be loaded after each shot
    [InlineData("charge_gun", "laser", 0, "laser")]   // a charged shot takes the whole clip
    public void Among_guns_of_one_rarity_the_one_with_most_damage_a_second_is_put_on(string first, string second, int stars, string best)
    {
        Live("pistol_basic", first);
        var other = GameData.Item(second);
        for (var star = 0; star < stars; star++) other = other.Improved();
        Stash.Keep([other]);
        _player.Belongings.EquipBest(EquipmentSlotType.Weapon);
        _player.Step(3);
        Assert.Equal(best, Worn);
    }

    [Theory]
    [InlineData("nobody", "outfit_1 rifle", "pistol")]
    [InlineData("the game", "outfit_1 rifle", "pistol")]
    [InlineData("the game, before a restart", "outfit_1 rifle", "pistol")]
    [InlineData("himself", "outfit_1 pistol", "rifle")]
    [InlineData("the game, then himself", "outfit_1 pistol", "rifle")]
    [InlineData("the game, with a better one", "lmg outfit_1", "pistol rifle")]
    public void A_kit_that_was_bought_back_is_worn_again_unless_its_player_has_put_on_something_else(string armedBy, string wears, string atHome)
    {
        SetOut();
        Play("begins falls");
        Stash.Keep([GameData.Item("pistol")]);
        _player.Enter(Belongings.SessionKind.Home, 2);
        if (armedBy.EndsWith("better one", StringComparison.Ordinal)) Stash.Keep([GameData.Item("lmg")]);
        if (armedBy == "himself") PutOnPistol();
        else if (armedBy != "nobody") Assert.Single(_player.Belongings.EquipBest(EquipmentSlotType.Weapon));
        _player.Step(3);
        if (armedBy.EndsWith("restart", StringComparison.Ordinal)) Restart(_player.Save());
        if (armedBy.EndsWith("then himself", StringComparison.Ordinal))
        {
            var takeOff = RaidRules.Unequip(EquipmentSlotType.Weapon, ItemPlace.In(Stash.WeaponInventory), isRotated: false);
            Assert.True(_player.Belongings.Execute(takeOff));
            _player.Step(3);
            PutOnPistol();
        }

        Assert.True(_player.Belongings.LostLoadouts.TryRetrieve(_player.Belongings.LostLoadouts.All.Single(), static _ => true));
        _player.Step(3);
        Assert.Equal((wears, atHome), (Worn, AtHome));
    }

    [Fact]
    public void Upgrades_come_home_in_the_backpack_and_wear_does_not()
    {
        SetOut();
        Play("begins");
        ref var bag = ref _player.Frame.Ref<Inventory>(_player.Character);
        foreach (ref var item in _player.Frame.Heap.List(bag.InventoryItems))
        {
            if (item.Type == ItemType.Armor)
            {
                item.Data.Armor.Level = 3;
                item.Data.Armor.HasBeenTriggered = true;
            }
            else
            {
                item.Data.QuickActionItem.CurrentCharges = 7;
            }
        }

        InventoryItem[] home = [.. _player.Settle(RaidEnd.Won), .. Stash.ArmorInventory.InventoryItems, .. Stash.ActionItemInventory.InventoryItems];
        foreach (var item in home)
        {
            if (item.Type == ItemType.Armor) Assert.Equal((3, false), (item.Data.Armor.Level, (bool)item.Data.Armor.HasBeenTriggered));
            else Assert.Equal(0, item.Data.QuickActionItem.CurrentCharges);
        }
    }

    [Fact]
    public void Two_quick_items_put_on_at_once_take_both_slots_and_a_third_one_stays()
    {
        Live("bandage", "grenade", "pills");
        var on = Stash.ActionItemInventory.InventoryItems.ToArray().Select(item => _player.Belongings.TryEquip(item));
        Assert.Equal([true, true, false], on);
        _player.Step(3);
        Assert.Equal("bandage grenade", Worn);
    }

    [Fact]
    public void What_a_slot_refuses_is_at_home_again()
    {
        Live("vest");
        var vest = Stash.ArmorInventory.InventoryItems[0];
        var equip = new EquipNewInventoryItemCommand { Owner = _player.Character, SlotType = EquipmentSlotType.Weapon, InventoryItem = vest };
        Assert.True(_player.Belongings.Execute(new(MoveKind.Equipped) { Out = [(Stash.ArmorInventory, vest)], Commands = [equip] }));
        Assert.Empty(AtHome);
        _player.Step();
        Assert.Equal("vest", AtHome);
    }

    /// <summary>The backpack has three rows of four cells. Each item has to keep its position and rotation, even the heal kit in the corner, which would fit
    /// there both ways.</summary>
    [Fact]
    public void The_backpack_goes_along_as_it_was_packed()
    {
        Live();
        foreach (var (name, x, y) in new[] { ("heal_kit", 0, 0), ("heal_kit", 2, 0), ("machete", 0, 2), ("runner", 3, 2) })
        {
            var item = GameData.Item(name, turned: name is "heal_kit" or "machete");
            Assert.True(_player.Frame.Ref<Inventory>(_player.Character).TryAddItemAtPosition(_player.Frame, ref item, x, y));
        }

        var packed = Packed();
        _player.Enter(Belongings.SessionKind.Raid, 1);
        Assert.Equal(packed, Packed());
        _player.Settle(RaidEnd.CalledOff);
        _player.Enter(Belongings.SessionKind.Home, 2);
        Assert.Equal(packed, Packed());
        Restart(_player.Save());
        Assert.Equal(packed, Packed());

        string Packed() => string.Join(' ', new LoadoutInfo(_player.Character, _player.Frame).Backpack
            .Select(item => $"{GameData.Rules().ConfigOf(item)!.ItemId}{item.X}{item.Y}{(item.IsRotated ? "turned" : "")}").Order());
    }

    /// <summary>An old save may have treasures in the backpack. Sessions no longer accept them there.</summary>
    [Fact]
    public void Treasures_in_the_backpack_of_an_old_save_become_money()
    {
        var save = JsonNode.Parse(_player.Save())!;
        var gold = _player.Wallet.Gold.Amount;
        var ring = ItemRecord.Write(GameData.Rules(), GameData.Item("ring"));
        var bandage = ItemRecord.Write(GameData.Rules(), GameData.Item("bandage") with { X = 1 });
        save["LoadoutBackpack"] = new JsonArray(ring, bandage);
        Restart(save.ToJsonString());
        Assert.Equal("ring", Names(_player.Refused));
        Assert.Equal(("bandage", "", gold + 40), (Worn, AtHome, _player.Wallet.Gold.Amount));

        Restart(_player.Save());
        Assert.Equal(("bandage", "", gold + 40), (Worn, AtHome, _player.Wallet.Gold.Amount));
    }

    /// <summary>The player brings a rifle, an outfit, and a bandage in his backpack. Once the raid has begun, he finds a plate. Only the first end of a raid
    /// counts.</summary>
    [Theory]
    [InlineData("is-called-off", "bandage outfit_1 rifle", 0)]
    [InlineData("begins is-called-off falls", "bandage outfit_1 rifle", 0)]
    [InlineData("begins falls", "outfit_1", 1)]
    [InlineData("begins falls gets-out", "outfit_1", 1)]
    [InlineData("begins gets-out", "bandage outfit_1 plate rifle", 0)]
    [InlineData("begins gets-out falls", "bandage outfit_1 plate rifle", 0)]
    [InlineData("begins loses-line comes-back gets-out", "bandage outfit_1 plate rifle", 0)]
    [InlineData("begins loses-line falls", "outfit_1", 1)]
    [InlineData("begins loses-line is-called-off", "bandage outfit_1 rifle", 0)]
    public void Only_who_gets_out_keeps_what_he_had(string raid, string has, int lost)
    {
        SetOut();
        Play(raid);
        _player.Enter(Belongings.SessionKind.Home, 2);
        Assert.Equal((has, lost, 0), (Everything, _player.Belongings.LostLoadouts.All.Count, _player.Belongings.Raids.Count));
    }

    /// <summary>The player's connection had broken when the helicopter left with him.</summary>
    [Fact]
    public void What_a_relay_has_seen_him_carry_out_is_his()
    {
        SetOut();
        Play("begins");
        _player.Frame.Ref<PlayerCharacter>(_player.Character).Extracted = true;
        var seen = RaidEnds.FateOf(_player.Frame, _player.Character)!;
        seen.Gold = 70;
        seen.Carried.AddRange([GameData.Item("ring"), new() { Config = AssetGuid.Of("nonsense") }]);
        _player.LoseConnection();
        _player.Enter(Belongings.SessionKind.Home, 2);
        var gold = _player.Wallet.Gold.Amount;
        var carried = _player.Belongings.Settle(_player.Raid!, seen);
        _player.Step(5);
        Assert.Equal(("bandage outfit_1 plate rifle", "bandage plate ring"), (Everything, Names(carried)));
        Assert.Equal(gold + 70 + 40, _player.Wallet.Gold.Amount);
    }

    /// <summary>A raid's frame may come from a changed client: what raids don't change stays as it was, and the rest stays within the rules.</summary>
    [Theory]
    [InlineData("gets-out", 50_000)]
    [InlineData("falls", 0)]
    [InlineData("is-called-off", 0)]
    public void No_frame_takes_a_players_clothes_or_money_or_makes_him_richer_than_raids_do(string end, int most)
    {
        foreach (var (lie, gold) in new[] { (-50_000, 0), (int.MinValue, 0), (int.MaxValue, most), (700, Math.Min(most, 700)) })
        {
            _player.Dispose();
            _player = New();
            SetOut();
            Play("begins");
            var frame = _player.Frame;
            var me = _player.Character;
            frame.Ref<PlayerLink>(me).Gold = lie;
            frame.Ref<OutfitSlot>(me).OutfitInventoryItem = lie > 0 ? GameData.Item("outfit_2") : default;
            frame.Ref<WeaponSlot>(me).WeaponInventoryItem.Data.Weapon.Level = 60_000;
            var before = _player.Wallet.Gold.Amount;
            Play(end);
            Assert.Equal(gold, _player.Wallet.Gold.Amount - before);
            Assert.Equal("outfit_1", Names([_player.Belongings.LoadoutInfo.Outfit]));
            Assert.InRange(_player.Belongings.LoadoutInfo.Weapon.Data.Weapon.Level, 0, 5);
        }
    }

    /// <summary>The player brought a rifle, an outfit and a bandage, and his program is killed. <c>calledOff</c>: what he has if his raid turns out to be called off.</summary>
    [Theory]
    [InlineData("", "outfit_1", "bandage outfit_1 rifle")]
    [InlineData("begins", "outfit_1", "bandage outfit_1 rifle")]
    [InlineData("begins loses-line", "outfit_1", "bandage outfit_1 rifle")]
    [InlineData("begins loses-line comes-back", "outfit_1", "bandage outfit_1 rifle")]
    [InlineData("begins falls", "outfit_1", "outfit_1")]
    [InlineData("begins gets-out", "bandage outfit_1 plate rifle", "bandage outfit_1 plate rifle")]
    public void Whoever_is_killed_with_his_program_finds_everything_in_one_place(string raid, string has, string calledOff)
    {
        SetOut();
        Play(raid);
        Restart(_player.Save());
        Assert.Equal(has, Everything);
        if (_player.Raid != null) Play("is-called-off");
        _player.Step(5);
        Assert.Equal(calledOff, Everything);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Who_comes_back_into_his_raid_has_nothing_twice(bool hadBegun)
    {
        Live("rifle", "vest", "outfit_1", "outfit_2");
        _player.Belongings.EquipBest(EquipmentSlotType.Weapon, EquipmentSlotType.Outfit);
        _player.Enter(Belongings.SessionKind.Raid, 1);
        if (hadBegun) Begin();
        _player.LoseConnection();
        Assert.Empty(_player.Belongings.LostLoadouts.All);

        // At home the player puts on a vest, which waits for him there when he comes back to the raid.
        var vest = Stash.ArmorInventory.InventoryItems.Single();
        Stash.ArmorInventory.RemoveItem(vest);
        _player.Belongings.TryWear(vest, EquipmentSlotType.Armor);

        // The player also puts on another outfit, and keeps it on whatever his character in the raid wears.
        var old = _player.Belongings.LoadoutInfo.Outfit;
        var other = Stash.OutfitInventory.InventoryItems.Single();
        Stash.OutfitInventory.RemoveItem(other);
        Stash.Keep([old]);
        _player.Belongings.TryWear(other, EquipmentSlotType.Outfit);

        _player.ComeBack();
        Assert.Equal("outfit_1 rifle", Worn);
        Play("gets-out");
        _player.Enter(Belongings.SessionKind.Home, 2);

        Assert.Equal(("outfit_2 rifle", "outfit_1 vest"), (Worn, AtHome));
        Assert.Empty(_player.Belongings.LostLoadouts.All);
    }

    /// <summary>The player drops his rifle in a raid, as if for another player, and leaves by helicopter. <c>isHeard</c>: the session has run the command to
    /// drop it. Once he is in the helicopter, it runs none of his commands.</summary>
    [Theory]
    [InlineData(false, "bandage outfit_1 rifle")]
    [InlineData(true, "bandage outfit_1")]
    public void What_lies_in_the_raid_when_he_leaves_stays_there(bool isHeard, string has)
    {
        SetOut();
        Begin();
        var rifle = new LoadoutInfo(_player.Character, _player.Frame).Weapon;
        Assert.True(_player.Belongings.Execute(RaidRules.Drop(rifle, ItemPlace.Worn(_player.Character, EquipmentSlotType.Weapon))));
        if (isHeard) _player.Step(3);
        Play("gets-out");
        _player.Enter(Belongings.SessionKind.Home, 2);
        Assert.Equal(has, Everything);
    }

    [Theory]
    [InlineData("")]
    [InlineData("begins")]
    public void The_gun_that_everybody_gets_for_nothing_ends_with_the_program(string raid)
    {
        Live("outfit_1");
        _player.Enter(Belongings.SessionKind.Raid, 1);
        Play(raid);
        Restart(_player.Save());
        Play("is-called-off");
        Assert.Equal("outfit_1", Everything);
    }

    /// <summary>When the player learns that his raid was called off, he is still on his way home, or he is at home and may have put on something
    /// else.</summary>
    [Theory]
    [InlineData("on his way", "outfit_1 rifle", "bandage", "")]
    [InlineData("at home", "outfit_1 rifle", "", "bandage")]
    [InlineData("at home with a pistol", "outfit_1 pistol", "", "bandage rifle")]
    public void Whose_raid_is_called_off_wears_his_things_again(string when, string wears, string carries, string atHome)
    {
        SetOut();
        _player.LoseConnection();
        if (when != "on his way") _player.Enter(Belongings.SessionKind.Home, 2);
        if (when.Contains("pistol"))
        {
            Stash.Keep([GameData.Item("pistol")]);
            PutOnPistol();
        }

        Play("is-called-off");
        if (when == "on his way") _player.Enter(Belongings.SessionKind.Home, 2);
        _player.Step(5);
        var has = new LoadoutInfo(_player.Character, _player.Frame);
        Assert.Equal((wears, carries, atHome), (Names(has.Gear.Append(has.Outfit)), Names(has.Backpack), AtHome));
    }

    /// <summary>When the player learns that his raid was called off, his character has only just come home.</summary>
    [Fact]
    public void Who_gets_his_kit_back_at_home_wears_each_thing_in_its_slot()
    {
        Live("rifle", "vest", "bandage", "grenade");
        _player.Belongings.EquipBest(EquipmentSlotType.Weapon, EquipmentSlotType.Armor, EquipmentSlotType.Action1, EquipmentSlotType.Action2);
        _player.Enter(Belongings.SessionKind.Raid, 1);
        var worn = Slots();
        _player.LoseConnection();
        _player.Enter(Belongings.SessionKind.Home, 2);
        Play("is-called-off");
        _player.Step(5);
        Assert.Equal((worn, ""), (Slots(), AtHome));

        string Slots() => string.Join(' ', LoadoutSlot.All.Select(slot => EquipmentSlots.ItemOf(_player.Frame, _player.Character, slot.Slot).Config.Id));
    }

    /// <summary>The game can't read two of the player's items: an update has renamed his rifle, and an earlier update a vest.</summary>
    [Fact]
    public void What_a_newer_game_cannot_read_in_an_open_raids_kit_is_kept_once()
    {
        SetOut();
        var save = JsonNode.Parse(_player.Save())!;
        var kit = save["Raids"]![0]!["Kit"]!;
        var vest = ItemRecord.Write(GameData.Rules(), GameData.Item("vest"))!;
        vest["id"] = "old_vest";
        kit["weapon"]!["id"] = "old_rifle";
        save["Loadout"]!["unread"] = new JsonArray(vest);
        Restart(save.ToJsonString());
        Assert.Equal(1, _player.Belongings.UnreadInRaids);

        Play("is-called-off");
        _player.Step(5);
        Assert.Equal("bandage outfit_1", Everything);
        Restart(_player.Save().Replace("old_", ""));
        Assert.Equal("bandage outfit_1 rifle vest", Everything);
    }

    private static PlayedAccount New() =>
        new(GameData.Assets) { Skills = new() { ArmorSlotUnlock = true, GearSlotUnlock = 2, QuickItemSlotUnlock = 2 } };

    private static string Names(IEnumerable<InventoryItem> items) => string.Join(' ', items.Select(item => GameData.Rules().ConfigOf(item)!.ItemId).Order());

    private void Live(params string[] things)
    {
        Stash.Keep(things.Select(name => GameData.Item(name)));
        _player.Enter(Belongings.SessionKind.Home, 0);
    }

    private string Everything => Names(Stash.Items.Concat(new LoadoutInfo(_player.Character, _player.Frame).Items));

    private MovingRules RaidRules => new(_player.Rules, _player.Frame, _player.Character, _player.Skills) { IsInRaid = true };

    private void PutOnPistol()
    {
        var pistol = Stash.WeaponInventory.InventoryItems.Single();
        Assert.True(_player.Belongings.Execute(RaidRules.Equip(pistol, ItemPlace.In(Stash.WeaponInventory), EquipmentSlotType.Weapon)));
        _player.Step(3);
    }

    private void SetOut()
    {
        Live("rifle", "outfit_1");
        _player.Belongings.EquipBest(EquipmentSlotType.Weapon, EquipmentSlotType.Outfit);
        _player.Step(3);
        Find("bandage");
        _player.Enter(Belongings.SessionKind.Raid, 1);
    }

    private void Begin()
    {
        _player.Frame.Global.Playing = true;
        _player.Step();
    }

    private void Find(string name)
    {
        var item = GameData.Item(name);
        Assert.True(_player.Frame.Ref<Inventory>(_player.Character).AddWhole(_player.Frame, ref item));
    }

    private void Play(string raid)
    {
        foreach (var step in raid.Split(' '))
        {
            if (step == "begins")
            {
                Begin();
                Find("plate");
            }

            if (step == "gets-out") _player.Settle(RaidEnd.Won);
            if (step == "falls") _player.Settle(RaidEnd.Fallen);
            if (step == "is-called-off") _player.Settle(RaidEnd.CalledOff);
            if (step == "loses-line") _player.LoseConnection();
            if (step == "comes-back") _player.ComeBack();
        }
    }

    private void Restart(string save)
    {
        _player.Dispose();
        _player = New();
        _player.Load(save);
        _player.Enter(Belongings.SessionKind.Home, 3);
    }
}
