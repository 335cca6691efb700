using System.Text.Json.Nodes;
using Draskel.Trials.Moves;

namespace Draskel.Accounts.Tests;

/// Who owns what while sessions come and go, and the program may end at any moment.
public sealed class BelongingsTests : IDisposable
{
    private static readonly PlayerHandle _rival = PlayerHandle.OfSlot(1);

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
        using var trial = new MoveTrial(Home.Assets, seed);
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
        _player.Enter(Belongings.Stay.Raid, 1);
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
        Stash.Keep([Home.Item("rifle")]);
        _player.Belongings.EquipBest(EquipmentSlotType.Weapon);
        _player.Step(3);
        Assert.Equal(("rifle", "pistol_basic"), (Worn, AtHome));

        Stash.Keep([Home.Item("sniper")]);
        Assert.Empty(_player.Belongings.EquipBest(EquipmentSlotType.Weapon));
    }

    [Theory]
    [InlineData("pistol", "rifle", 0, "rifle")]
    [InlineData("rifle", "pistol", 1, "rifle")]
    [InlineData("rifle", "pistol", 2, "pistol")]
    [InlineData("harpoon", "lmg", 0, "lmg")]   // it has to be loaded after each shot
    public void Among_guns_of_one_rarity_the_one_with_most_damage_a_second_is_put_on(string first, string second, int stars, string best)
    {
        Live("pistol_basic", first);
        var other = Home.Item(second);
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
    public void A_kit_that_was_bought_back_is_worn_again_unless_its_player_has_put_on_something_else(string armedBy, string wears, string atHome)
    {
        SetOut(isAlone: true);
        Play("begins falls");
        Stash.Keep([Home.Item("pistol")]);
        _player.Enter(Belongings.Stay.Home, 2);
        if (armedBy == "himself") PutOnPistol();
        else if (armedBy != "nobody") Assert.Single(_player.Belongings.EquipBest(EquipmentSlotType.Weapon));
        _player.Step(3);
        if (armedBy.EndsWith("restart", StringComparison.Ordinal)) Restart(_player.Save());

        Assert.True(_player.Belongings.LostLoadouts.TryRetrieve(_player.Belongings.LostLoadouts.All.Single(), static _ => true));
        _player.Step(3);
        Assert.Equal((wears, atHome), (Worn, AtHome));
    }

    [Fact]
    public void Upgrades_come_home_in_the_backpack_and_wear_does_not()
    {
        SetOut(isAlone: true);
        Play("begins");
        ref var bag = ref _player.Frame.Ref<Inventory>(_player.Character);
        foreach (ref var item in _player.Frame.Heap.List(bag.InventoryItems))
        {
            if (item.Type == ItemType.Armor) (item.Data.Armor.Level, item.Data.Armor.HasBeenTriggered) = (3, true);
            else item.Data.QuickActionItem.CurrentCharges = 7;
        }

        foreach (var item in (InventoryItem[])[.. _player.Belongings.Extract(), .. Stash.ArmorInventory.InventoryItems, .. Stash.ActionItemInventory.InventoryItems])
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
        Assert.True(_player.Belongings.Carry(new(MoveKind.Equipped) { Out = [(Stash.ArmorInventory, vest)], Commands = [equip] }));
        Assert.Empty(AtHome);
        _player.Step();
        Assert.Equal("vest", AtHome);
    }

    /// Three rows of four cells. The kit in the corner would have room either way.
    [Fact]
    public void The_backpack_goes_along_as_it_was_packed()
    {
        Live();
        foreach (var (name, x, y) in new[] { ("heal_kit", 0, 0), ("heal_kit", 2, 0), ("machete", 0, 2), ("runner", 3, 2) })
        {
            var item = Home.Item(name, turned: name is "heal_kit" or "machete");
            Assert.True(_player.Frame.Ref<Inventory>(_player.Character).TryAddItemAtPosition(_player.Frame, ref item, x, y));
        }

        var packed = Packed();
        _player.Enter(Belongings.Stay.Raid, 1);
        Assert.Equal(packed, Packed());
        Restart(_player.Save());
        Assert.Equal(packed, Packed());

        string Packed() => string.Join(' ', new LoadoutInfo(_player.Character, _player.Frame).backpack
            .Select(item => $"{Home.Rules().ConfigOf(item)!.ID}{item.X}{item.Y}{(item.IsRotated ? "turned" : "")}").Order());
    }

    /// No session lets them in.
    [Fact]
    public void Treasures_in_the_backpack_of_an_old_save_become_money()
    {
        var (save, gold) = (JsonNode.Parse(_player.Save())!, _player.Wallet.gold.amount);
        save["LoadoutBackpack"] = new JsonArray(ItemRecord.Write(Home.Rules(), Home.Item("ring")), ItemRecord.Write(Home.Rules(), Home.Item("bandage") with { X = 1 }));
        Restart(save.ToJsonString());
        Assert.Equal("ring", Names(_player.Refused));
        Assert.Equal(("bandage", "", gold + 40), (Worn, AtHome, _player.Wallet.gold.amount));

        Restart(_player.Save());
        Assert.Equal(("bandage", "", gold + 40), (Worn, AtHome, _player.Wallet.gold.amount));
    }

    /// He went out with a rifle, an outfit, and a bandage in his backpack, and found a plate. An end comes only once.
    [Theory]
    [InlineData("", "bandage outfit_1 rifle", 0)]                             // and leaves
    [InlineData("is-called-off", "bandage outfit_1 rifle", 0)]
    [InlineData("begins", "outfit_1", 1)]
    [InlineData("begins falls", "outfit_1", 1)]
    [InlineData("begins falls gets-out", "outfit_1", 1)]
    [InlineData("begins gets-out", "bandage outfit_1 plate rifle", 0)]
    [InlineData("begins gets-out falls gives-up", "bandage outfit_1 plate rifle", 0)]
    [InlineData("begins is-called-off falls", "bandage outfit_1 rifle", 0)]
    [InlineData("begins loses-line comes-back gets-out", "bandage outfit_1 plate rifle", 0)]
    [InlineData("begins loses-line gives-up", "outfit_1", 1)]
    [InlineData("begins loses-line is-called-off", "bandage outfit_1 rifle", 0)]
    [InlineData("begins is-robbed is-called-off", "bandage outfit_1", 0)]
    public void Only_who_gets_out_keeps_what_he_had(string raid, string has, int lost)
    {
        SetOut(isAlone: false);
        Play(raid);
        _player.Enter(Belongings.Stay.Home, 2);
        Assert.Equal((has, lost, false), (Everything, _player.Belongings.LostLoadouts.All.Count(), _player.Belongings.IsAwaited));
    }

    /// Its frame may come from a changed client: what raids don't change stays as it was, and the rest as far as rules go.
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
            SetOut(isAlone: false);
            Play("begins");
            var (frame, me) = (_player.Frame, _player.Character);
            frame.Ref<PlayerLink>(me).Gold = lie;
            frame.Ref<OutfitSlot>(me).OutfitInventoryItem = lie > 0 ? Home.Item("outfit_2") : default;
            frame.Ref<WeaponSlot>(me).WeaponInventoryItem.Data.Weapon.Level = 60_000;
            var before = _player.Wallet.gold.amount;
            Play(end);
            Assert.Equal(gold, _player.Wallet.gold.amount - before);
            Assert.Equal("outfit_1", Names([_player.Belongings.LoadoutInfo.outfit]));
            Assert.InRange(_player.Belongings.LoadoutInfo.weapon.Data.Weapon.Level, 0, 5);
        }
    }

    /// The same player, killed with his program. `waits`: the next start may lead him back to his character, which has the rest.
    [Theory]
    [InlineData("", true, "bandage outfit_1 rifle", false)]
    [InlineData("begins", true, "outfit_1 rifle", false)]
    [InlineData("begins falls", true, "outfit_1", false)]
    [InlineData("begins gets-out", true, "bandage outfit_1 plate rifle", false)]
    [InlineData("sets-out", false, "outfit_1", true)]
    [InlineData("", false, "outfit_1", true)]
    [InlineData("begins", false, "outfit_1", true)]
    [InlineData("begins loses-line", false, "outfit_1", true)]
    [InlineData("begins loses-line comes-back", false, "outfit_1", true)]
    [InlineData("begins falls", false, "outfit_1", false)]
    [InlineData("begins gets-out", false, "bandage outfit_1 plate rifle", false)]
    public void Whoever_is_killed_with_his_program_finds_everything_in_one_place(string raid, bool isAlone, string has, bool waits)
    {
        SetOut(isAlone);
        Play(raid);
        Restart(raid == "sets-out" ? _player.SavedOnTheWay : _player.Save());
        Assert.Equal((has, waits), (Everything, _player.Belongings.IsAwaited));

        // His things came back from the raid, or can be bought back, or he has them: never two of these.
        _player.Belongings.TakeBack();
        Assert.Equal(waits ? "bandage outfit_1 rifle" : has, Everything);
    }

    [Fact]
    public void A_raid_also_waits_for_whoever_had_nothing_to_lose_and_older_saves_say_it_by_what_he_had()
    {
        Live("outfit_1");
        _player.Enter(Belongings.Stay.Raid, 1, isAlone: false);
        Restart(_player.Save());
        Assert.True(_player.Belongings.IsAwaited);

        _player.Belongings.GiveUp();
        SetOut(isAlone: false);
        var older = JsonNode.Parse(_player.Save())!.AsObject();
        older.Remove("RaidWaits");
        Restart(older.ToJsonString());
        Assert.True(_player.Belongings.IsAwaited);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Who_comes_back_into_his_raid_has_nothing_twice(bool hadBegun)
    {
        Live("rifle", "vest", "outfit_1", "outfit_2");
        _player.Belongings.EquipBest(EquipmentSlotType.Weapon, EquipmentSlotType.Outfit);
        _player.Enter(Belongings.Stay.Raid, 1, isAlone: false);
        if (hadBegun) _player.Belongings.Begin("Desert", default);
        _player.LoseLine();
        Assert.Empty(_player.Belongings.LostLoadouts.All);

        // At home he dresses up, and keeps that on whatever his character wears.
        var (old, other) = (_player.Belongings.LoadoutInfo.outfit, Stash.OutfitInventory.InventoryItems.Single());
        Stash.OutfitInventory.RemoveItem(other);
        Stash.Keep([old]);
        _player.Belongings.LoadoutInfo[EquipmentSlotType.Outfit] = other;

        _player.ComeBack();
        Assert.Equal("outfit_1 rifle", Worn);
        _player.Belongings.Extract();
        _player.Enter(Belongings.Stay.Home, 2);

        Assert.Equal(("outfit_2 rifle", "outfit_1 vest"), (Worn, AtHome));
        Assert.Empty(_player.Belongings.LostLoadouts.All);
    }

    /// He throws out his rifle, as if to a mate, and the session hasn't heard of it yet. `isHeard`: it has.
    [Theory]
    [InlineData("leaves", false, "bandage outfit_1")]                // it will lie there
    [InlineData("leaves", true, "bandage outfit_1")]
    [InlineData("gets-out", false, "bandage outfit_1 rifle")]        // nobody obeys him aboard
    [InlineData("gets-out", true, "bandage outfit_1")]
    [InlineData("is-called-off", false, "bandage outfit_1")]
    [InlineData("loses-line is-called-off", true, "bandage outfit_1")]
    [InlineData("is-killed is-called-off", false, "bandage outfit_1")]
    [InlineData("is-killed is-called-off", true, "bandage outfit_1")]
    public void What_a_player_gives_away_never_comes_back_beside_it(string end, bool isHeard, string has)
    {
        SetOut(isAlone: false);
        if (end != "leaves") _player.Belongings.Begin("Desert", default);
        var save = "";
        _player.Belongings.GaveAway += () => save = _player.Save();
        var rifle = new LoadoutInfo(_player.Character, _player.Frame).weapon;
        Assert.True(_player.Belongings.Carry(RaidRules.Drop(rifle, ItemPlace.Worn(_player.Character, EquipmentSlotType.Weapon))));
        if (isHeard) _player.Step(3);
        if (end.StartsWith("is-killed", StringComparison.Ordinal)) Restart(save);
        Play(end);
        _player.Enter(Belongings.Stay.Home, 2);
        Assert.Equal(has, Everything);
    }

    /// He puts on a better gun that he has found. Where his old one lies, a rival may have come by before his raid ends through nobody's doing.
    [Theory]
    [InlineData("parts leaves-gun", "bandage outfit_1 rifle")]
    [InlineData("parts leaves-gun is-killed", "bandage outfit_1 rifle")]
    [InlineData("leaves-gun parts", "bandage outfit_1")]
    [InlineData("leaves-gun parts is-killed", "bandage outfit_1")]
    [InlineData("parts leaves-gun meets", "bandage outfit_1")]
    [InlineData("parts leaves-gun meets parts", "bandage outfit_1")]
    [InlineData("parts leaves-gun meets parts is-killed", "bandage outfit_1")]
    [InlineData("leaves-gun parts takes-it-back", "bandage outfit_1 rifle")]
    [InlineData("is-robbed parts", "bandage outfit_1")]
    [InlineData("is-robbed parts is-killed", "bandage outfit_1")]
    public void What_lies_where_nobody_else_could_take_it_is_still_his(string raid, string has)
    {
        SetOut(isAlone: false);
        _player.Belongings.Begin("Desert", default);
        _player.Step();
        var save = _player.Save();
        _player.Belongings.GaveAway += () => save = _player.Save();
        foreach (var step in raid.Split(' '))
        {
            if (step == "parts") Part();
            if (step == "meets") Meet();
            if (step == "leaves-gun") Exchange("pistol");
            if (step == "takes-it-back") Exchange("rifle");
            if (step == "is-robbed") Play(step);

            // Just before the next usual save.
            if (step == "is-killed") Restart(save);
        }

        _player.Belongings.TakeBack();
        _player.Enter(Belongings.Stay.Home, 2);
        Assert.Equal(has, Everything);

        // From the ground. The one in his hand falls.
        void Exchange(string name)
        {
            if (name == "pistol")
            {
                Find(name);
                Drop(name);
            }

            _player.Send(new TryPickUpAndEquipCommand { pickableEntity = OnGround, playerEntity = _player.Character });
            _player.Step(120);
            Assert.Contains(name, Worn);
        }
    }

    /// Who is killed with his program just then must not have it as well.
    [Theory]
    [InlineData("takes a gun from the ground", "bandage outfit_1")]
    [InlineData("takes it after comparing both", "bandage outfit_1")]
    [InlineData("takes a gun from his full backpack", "bandage outfit_1")]
    [InlineData("exchanges things with a box", "outfit_1 rifle")]
    public void What_others_get_in_exchange_is_given_away_too(string way, string has)
    {
        SetOut(isAlone: false);
        _player.Belongings.Begin("Desert", default);
        var (frame, me, save) = (_player.Frame, _player.Character, _player.Save());
        Find("pistol");
        if (way.Contains("ground") || way.Contains("comparing")) Drop("pistol");
        _player.Belongings.GaveAway += () => save = _player.Save();
        if (way.Contains("ground")) _player.Send(new TryPickUpAndEquipCommand { pickableEntity = OnGround, playerEntity = me });
        if (way.Contains("comparing"))
            _player.Send(new PickableItemEncounteredActionResultCommand { Pickable = OnGround, Owner = me, InventoryItem = Home.Item("pistol"), Equip = true });
        if (way.Contains("backpack"))
        {
            while (frame.Ref<Inventory>(me).HasRoomFor(frame, Home.Item("bandage"))) Find("bandage");
            Assert.True(_player.Belongings.Carry(RaidRules.Equip(Carried("pistol"), ItemPlace.In(me), EquipmentSlotType.Weapon)));
        }

        if (way.Contains("box"))
        {
            var (box, thing, mine) = (frame.SpawnAt(AssetGuid.Of("box_crate"), new(1, 0, 0), 0), Home.Item("pills"), Carried("bandage"));
            (frame.Ref<Interactable>(box).User, frame.Ref<Container>(box).openingTimer) = (me, 0);
            Assert.True(frame.Ref<Inventory>(box).AddWhole(frame, ref thing));
            Assert.True(_player.Belongings.Carry(RaidRules.Move(thing, ItemPlace.In(box), ItemPlace.In(me).At(mine.X, mine.Y), isTurned: false)));
        }

        // In the session's own words, and it owes no answer.
        _player.Step(3);
        Assert.Equal(has.Contains("rifle"), Worn.Contains("rifle"));
        Assert.Empty(_player.Belongings.Awaited);

        Restart(save);
        _player.Belongings.TakeBack();
        Assert.Equal(has, Everything);
    }

    /// Quicker than the line: the session hasn't done the first when it is asked for the second.
    [Theory]
    [InlineData("puts a bandage on and drops it", "outfit_1 rifle")]
    [InlineData("takes his gun off and drops it", "bandage outfit_1")]
    public void What_is_dropped_on_its_way_is_given_away_too(string way, string has)
    {
        SetOut(isAlone: false);
        _player.Belongings.Begin("Desert", default);
        var (me, save) = (_player.Character, _player.Save());
        var loadout = new LoadoutInfo(me, _player.Frame);
        _player.Belongings.GaveAway += () => save = _player.Save();
        Command[] orders = way.Contains("bandage")
            ?
            [
                new EquipInventoryItemCommand { Owner = me, SourceInventory = me, SlotType = EquipmentSlotType.Action1, InstanceID = loadout.backpack[0].InstanceID },
                new DropSlotInventoryItemCommand { Owner = me, SlotType = EquipmentSlotType.Action1 },
            ]
            :
            [
                new UnequipInventoryItemCommand { Owner = me, TargetInventory = me, SlotType = EquipmentSlotType.Weapon, Y = 1 },
                new DropInventoryItemCommand { SourceInventory = me, InstanceID = loadout.weapon.InstanceID },
            ];
        foreach (var order in orders) Assert.True(_player.Belongings.Carry(new(MoveKind.Dropped) { Commands = [order] }));
        _player.Step(3);
        Assert.Equal(has, Names(new LoadoutInfo(me, _player.Frame).Items));

        Restart(save);
        _player.Belongings.TakeBack();
        Assert.Equal(has, Everything);
    }

    /// Somebody was quicker: there is nothing on the ground any more that he could exchange his rifle for.
    [Fact]
    public void What_a_player_could_not_give_away_is_still_his()
    {
        SetOut(isAlone: false);
        _player.Belongings.Begin("Desert", default);
        var (frame, me, save) = (_player.Frame, _player.Character, "");
        InventorySystem.Drop(frame, me, Home.Item("pistol"));
        var pistol = OnGround;

        _player.Belongings.GaveAway += () => save = _player.Save();
        _player.Send(new TryPickUpAndEquipCommand { pickableEntity = pistol, playerEntity = me });
        frame.Destroy(pistol);
        _player.Step(3);
        Assert.Equal("bandage outfit_1 rifle", Worn);

        Restart(save);
        _player.Belongings.TakeBack();
        Assert.Equal("bandage outfit_1 rifle", Everything);
    }

    /// After a lost raid the outfit is all that he wears, and number 1 at home. In the next raid that is his gun's.
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Nobody_gives_his_clothes_away_with_his_gun(bool isKilled)
    {
        Live("outfit_1", "rifle");
        _player.Belongings.EquipBest(EquipmentSlotType.Outfit);
        _player.Step(3);
        _player.Enter(Belongings.Stay.Home, 1);
        _player.Belongings.EquipBest(EquipmentSlotType.Weapon);
        _player.Step(3);
        _player.Enter(Belongings.Stay.Raid, 2, isAlone: false);
        _player.Belongings.Begin("Desert", default);

        var rifle = new LoadoutInfo(_player.Character, _player.Frame).weapon;
        Assert.Equal(_player.Belongings.LoadoutInfo.outfit.InstanceID, rifle.InstanceID);
        Assert.True(_player.Belongings.Carry(RaidRules.Drop(rifle, ItemPlace.Worn(_player.Character, EquipmentSlotType.Weapon))));
        _player.Belongings.Capture();
        if (isKilled) Restart(_player.Save());
        else _player.Enter(Belongings.Stay.Home, 3);
        Assert.Equal("outfit_1", Everything);
    }

    /// As when the window is closed in a lost fight.
    [Fact]
    public void Who_ends_the_program_alone_in_a_raid_has_what_he_came_with_and_nothing_that_he_found()
    {
        SetOut(isAlone: true);
        Play("begins");
        _player.Frame.Ref<WeaponSlot>(_player.Character).WeaponInventoryItem = Home.Item("sniper");
        Restart(_player.Save());
        Assert.Equal("outfit_1 rifle", Everything);
    }

    [Theory]
    [InlineData("")]
    [InlineData("begins")]
    public void The_gun_that_everybody_gets_for_nothing_ends_with_the_program(string raid)
    {
        Live("outfit_1");
        _player.Enter(Belongings.Stay.Raid, 1);
        Play(raid);
        Restart(_player.Save());
        Assert.Equal("outfit_1", Everything);
    }

    /// The answer may come before he is at home, or when he is there and has put on something else.
    [Theory]
    [InlineData("on his way", "outfit_1 rifle", "bandage", "")]
    [InlineData("at home", "outfit_1 rifle", "", "bandage")]
    [InlineData("at home with a pistol", "outfit_1 pistol", "", "bandage rifle")]
    public void Who_leaves_a_raid_that_has_not_begun_wears_his_things_again(string when, string wears, string carries, string atHome)
    {
        SetOut(isAlone: false);
        _player.LoseLine();
        if (when != "on his way") _player.Enter(Belongings.Stay.Home, 2);
        if (when.Contains("pistol"))
        {
            Stash.Keep([Home.Item("pistol")]);
            PutOnPistol();
        }

        _player.Belongings.WearAgain();
        if (when == "on his way") _player.Enter(Belongings.Stay.Home, 2);
        _player.Step(5);
        var has = new LoadoutInfo(_player.Character, _player.Frame);
        Assert.Equal((wears, carries, atHome), (Names(has.Gear.Append(has.outfit)), Names(has.backpack), AtHome));
        Assert.False(_player.Belongings.IsAwaited);
    }

    private static PlayedAccount New() =>
        new(Home.Assets) { Skills = new() { ArmorSlotUnlock = true, GearSlotUnlock = 2, QuickItemSlotUnlock = 2 } };

    private static string Names(IEnumerable<InventoryItem> items) => string.Join(' ', items.Select(item => Home.Rules().ConfigOf(item)!.ID).Order());

    private void Live(params string[] things)
    {
        Stash.Keep(things.Select(name => Home.Item(name)));
        _player.Enter(Belongings.Stay.Home, 0);
    }

    private string Everything => Names(Stash.Items.Concat(new LoadoutInfo(_player.Character, _player.Frame).Items));

    private MovingRules RaidRules => new(_player.Rules, _player.Frame, _player.Character, _player.Skills) { IsInRaid = true };

    private InventoryItem Carried(string name) => new LoadoutInfo(_player.Character, _player.Frame).backpack.First(item => Names([item]) == name);

    private void PutOnPistol()
    {
        var pistol = Stash.WeaponInventory.InventoryItems.Single();
        Assert.True(_player.Belongings.Carry(RaidRules.Equip(pistol, ItemPlace.In(Stash.WeaponInventory), EquipmentSlotType.Weapon)));
        _player.Step(3);
    }

    private EntityHandle OnGround
    {
        get
        {
            foreach (var thing in _player.Frame.Each<Pickable>()) return thing;
            return EntityHandle.None;
        }
    }

    private void SetOut(bool isAlone)
    {
        Live("rifle", "outfit_1");
        _player.Belongings.EquipBest(EquipmentSlotType.Weapon, EquipmentSlotType.Outfit);
        _player.Step(3);
        Find("bandage");
        _player.Enter(Belongings.Stay.Raid, 1, isAlone);
        if (!isAlone) Meet();
    }

    /// Somebody comes who could take things.
    private void Meet()
    {
        _player.Frame.Heap.List(_player.Frame.Global.Players).Add(_rival);
        _player.Step();
    }

    private void Part()
    {
        _player.Frame.Heap.List(_player.Frame.Global.Players).Remove(_rival);
        _player.Step();
    }

    private void Find(string name)
    {
        var item = Home.Item(name);
        Assert.True(_player.Frame.Ref<Inventory>(_player.Character).AddWhole(_player.Frame, ref item));
    }

    private void Drop(string name)
    {
        Assert.True(_player.Belongings.Carry(RaidRules.Drop(Carried(name), ItemPlace.In(_player.Character))));
        _player.Step(120);
    }

    private void Play(string raid)
    {
        foreach (var step in raid.Split(' '))
        {
            if (step == "begins")
            {
                _player.Belongings.Begin("Desert", default);
                Find("plate");
            }

            if (step == "is-robbed") _player.Frame.Ref<WeaponSlot>(_player.Character).WeaponInventoryItem = default;
            if (step == "gets-out") _player.Belongings.Extract();
            if (step is "falls" or "gives-up") _player.Belongings.GiveUp();
            if (step == "is-called-off") _player.Belongings.TakeBack();
            if (step == "loses-line") _player.LoseLine();
            if (step == "comes-back") _player.ComeBack();
        }
    }

    private void Restart(string save)
    {
        _player.Dispose();
        _player = New();
        _player.Load(save);
        _player.Enter(Belongings.Stay.Home, 3);
    }
}
