using System.Text.Json.Nodes;

namespace Draskel.Accounts.Tests;

public class LoadoutTests
{
    [Fact]
    public void An_outfit_alone_is_nothing_to_lose()
    {
        var loadout = new LoadoutInfo { [EquipmentSlotType.Outfit] = Home.Item("outfit_1") };
        Assert.True(loadout.IsEmpty());
        loadout[EquipmentSlotType.Action2] = Home.Item("bandage");
        Assert.False(loadout.IsEmpty());
        Assert.Equal([loadout.quickActionItem_2], loadout.Gear);
    }

    [Fact]
    public void A_save_keeps_every_slot_and_what_only_a_newer_game_can_read()
    {
        var loadout = new LoadoutInfo { [EquipmentSlotType.Weapon] = Home.Item("rifle"), [EquipmentSlotType.Passive2] = Home.Item("runner") };
        loadout[EquipmentSlotType.Armor] = Home.Item("vest");
        var saved = loadout.ToSave(Home.Rules());
        saved["armor"]!["id"] = "shell";

        var read = Read(saved);
        Assert.Equal((loadout.weapon.Config, loadout.passiveItem_2.Config, true), (read.weapon.Config, read.passiveItem_2.Config, read.armor.IsNull()));

        // The slot may be filled by then.
        var kept = read.ToSave(Home.Rules());
        kept["unread"]![0]!["id"] = "plate";
        Assert.Equal("plate", Home.Rules().ConfigOf(Assert.Single(Read(kept).backpack))!.ID);

        static LoadoutInfo Read(JsonObject saved)
        {
            var read = new LoadoutInfo();
            read.FromSave(Home.Rules(), JsonNode.Parse(saved.ToJsonString()));
            return read;
        }
    }

    [Theory]
    [InlineData("rifle vest bandage", LoadoutRetrieval.TypeCollect.Reward, 0)]   // 310 gold
    [InlineData("arc_gun", LoadoutRetrieval.TypeCollect.HardCurrency, 45)]
    public void A_lost_loadout_costs_an_advertisement_or_gems(string gear, LoadoutRetrieval.TypeCollect type, int gems)
    {
        var lost = Lost();
        lost.Add(Wearing(gear), "Desert", default);
        lost.Lose();
        Assert.Equal((type, gems), lost.GetOffer(lost.All.Single()));
        Assert.Equal(gems == 0, lost.TryRetrieve(lost.All.Single(), _ => false));
    }

    [Fact]
    public void A_fourth_lost_loadout_takes_the_place_of_one_that_was_bought_back_or_else_of_the_oldest()
    {
        var lost = Lost();
        foreach (var map in new[] { "first", "second", "third", "won", "fourth" })
        {
            lost.Add(Wearing("rifle"), map, default);
            if (map == "won") lost.TryRemoveLast();
            else lost.Lose();
        }

        // The one that was won had made room already.
        Assert.Equal(["second 0", "third 1", "fourth 2"], lost.All.Select(loadout => $"{loadout.NameMap} {loadout.Index}"));
        Assert.Equal([true, false, false], lost.All.Select(lost.IsLastChance));
        Assert.True(lost.TryRetrieve(lost.All.ElementAt(1), _ => true));
        Assert.False(lost.TryRetrieve(lost.All.ElementAt(1), _ => true));
        Assert.DoesNotContain(lost.All, lost.IsLastChance);

        // The program was killed as soon as the match was found.
        var after = Lost();
        lost.Add(Wearing("rifle"), "fifth", default, hasBegun: false);
        after.FromSave(lost.ToSave(withRunning: true));
        after.Lose();
        Assert.Equal(["second", "fourth", "fifth"], after.All.Select(static loadout => loadout.NameMap));
    }

    [Fact]
    public void Who_falls_in_a_raid_that_he_came_back_to_can_buy_back_what_he_wore()
    {
        var (before, after) = (Lost(), Lost());
        before.Add(Wearing("rifle"), "Desert", default);
        after.FromSave(before.ToSave(withRunning: true));
        Assert.Null(after.OfLastRaid);
        after.Lose();
        Assert.Equal("Desert", after.OfLastRaid?.NameMap);
    }

    /// His last raid has others in it, or not: nobody has said it yet when he sets out again.
    [Fact]
    public void What_is_undecided_can_be_neither_bought_nor_pushed_out_and_comes_back_whole()
    {
        var (lost, after) = (Lost(), Lost());
        var brought = Wearing("rifle vest");
        brought.backpack = [Home.Item("smg")];
        lost.Add(brought, "undecided", default);
        lost.SetAside("raid 1");
        Assert.False(lost.TryRetrieve(Assert.Single(lost.WithUndecided), static _ => true));
        foreach (var map in new[] { "first", "second", "third" })
        {
            lost.Add(Wearing("rifle"), map, default);
            lost.Lose();
        }

        Assert.Equal(["second", "third"], lost.All.Select(static loadout => loadout.NameMap));
        lost.Add(Wearing("rifle"), "running", default);
        after.FromSave(JsonNode.Parse(lost.ToSave(withRunning: true).ToJsonString()));

        // The program was killed in the next raid, which is undecided, too, by now.
        after.TakeUp("raid 2");
        Assert.Equal(["rifle"], after.Brought.Items.Select(static item => Home.Rules().ConfigOf(item)!.ID));
        after.SetAside("raid 2");
        after.TakeUp("raid 1");
        Assert.Equal(["rifle", "smg", "vest"], after.TakeBack().Select(static item => Home.Rules().ConfigOf(item)!.ID).Order());
        Assert.Equal(["third"], after.All.Select(static loadout => loadout.NameMap));
        Assert.Empty(after.TakeBack());
    }

    /// They are decided in any order, and may be more than there is room for.
    [Fact]
    public void What_was_lost_last_is_never_pushed_out_by_an_older_raid()
    {
        var lost = Lost();
        foreach (var map in new[] { "first", "second", "third" })
        {
            lost.Add(Wearing("rifle"), map, default);
            lost.SetAside(map);
        }

        lost.Add(Wearing("rifle"), "last", default);
        lost.Lose();
        foreach (var raid in new[] { "first", "second", "third" })
        {
            lost.TakeUp(raid);
            lost.Lose();
        }

        Assert.Equal(["second", "third", "last"], lost.All.Select(static loadout => loadout.NameMap));
    }

    private static LostLoadouts Lost() => new(Home.Rules(), static _ => { });

    private static LoadoutInfo Wearing(string gear)
    {
        var loadout = new LoadoutInfo();
        foreach (var item in gear.Split(' ').Select(name => Home.Item(name))) loadout[LoadoutSlot.For(item.Type).First().Slot] = item;
        return loadout;
    }
}
