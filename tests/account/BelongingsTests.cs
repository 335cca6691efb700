using Draskel.Trials.Moves;

namespace Draskel.Accounts.Tests;

/// Who owns what while sessions come and go, and the program may end at any moment.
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

    /// Three rows of four cells, and some things only fit lying on their sides.
    [Fact]
    public void A_full_backpack_goes_along_as_it_was_packed()
    {
        Live();
        foreach (var (name, x, y) in new[] { ("heal_kit", 0, 0), ("heal_kit", 2, 0), ("sniper", 0, 1), ("machete", 0, 2), ("ring", 3, 2) })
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

    /// What somebody has after a raid that he went into with a rifle and an outfit, and in which he found a plate.
    [Theory]
    [InlineData("got out", "outfit_1 rifle", "plate", 0)]
    [InlineData("died", "outfit_1", "", 1)]
    [InlineData("left", "outfit_1", "", 1)]
    [InlineData("left before it began", "outfit_1 plate rifle", "", 0)]
    [InlineData("closed the game alone", "outfit_1 rifle", "", 0)]
    [InlineData("closed the game on others", "outfit_1", "", 1)]
    [InlineData("closed the game on others before it began", "outfit_1", "", 1)]
    [InlineData("left others before it began", "outfit_1 plate rifle", "", 0)]
    public void Only_who_gets_out_keeps_what_he_wore(string end, string wears, string owns, int lost)
    {
        Live("rifle", "outfit_1");
        _player.Belongings.EquipBest(EquipmentSlotType.Weapon, EquipmentSlotType.Outfit);
        _player.Enter(Belongings.Stay.Raid, 1, isAlone: !end.Contains("others"));
        var plate = Home.Item("plate");
        Assert.True(_player.Frame.Ref<Inventory>(_player.Character).AddWhole(_player.Frame, ref plate));
        if (!end.Contains("before it began")) _player.Belongings.Begin("Desert", default);

        if (end == "got out") _player.Belongings.Extract();
        if (end == "died") _player.Belongings.Lose();
        if (end.StartsWith("closed", StringComparison.Ordinal)) Restart(_player.Save());
        _player.Enter(Belongings.Stay.Home, 2);
        _player.Belongings.GiveUp();

        Assert.Equal((wears, owns), (Worn, AtHome));
        Assert.Equal(lost, _player.Belongings.LostLoadouts.All.Count());
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Who_comes_back_into_his_raid_has_nothing_twice(bool hadBegun)
    {
        Live("rifle", "vest");
        _player.Belongings.EquipBest(EquipmentSlotType.Weapon);
        _player.Enter(Belongings.Stay.Raid, 1, isAlone: false);
        if (hadBegun) _player.Belongings.Begin("Desert", default);
        _player.LoseLine();
        Assert.Empty(_player.Belongings.LostLoadouts.All);

        _player.ComeBack();
        Assert.Equal("rifle", Worn);
        _player.Belongings.Extract();
        _player.Enter(Belongings.Stay.Home, 2);

        Assert.Equal(("rifle", "vest"), (Worn, AtHome));
        Assert.Empty(_player.Belongings.LostLoadouts.All);
    }

    private static PlayedAccount New() =>
        new(Home.Assets) { Skills = new() { ArmorSlotUnlock = true, GearSlotUnlock = 2, QuickItemSlotUnlock = 2 } };

    private static string Names(IEnumerable<InventoryItem> items) => string.Join(' ', items.Select(item => Home.Rules().ConfigOf(item)!.ID).Order());

    private void Live(params string[] things)
    {
        Stash.Keep(things.Select(name => Home.Item(name)));
        _player.Enter(Belongings.Stay.Home, 0);
    }

    private void Restart(string save)
    {
        _player.Dispose();
        _player = New();
        _player.Load(save);
        _player.Enter(Belongings.Stay.Home, 3);
    }
}
