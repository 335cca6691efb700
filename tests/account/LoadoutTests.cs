/*
 * Checks how a loadout is saved and what becomes of loadouts lost in a raid. The tests dress a
 * player with Wearing, hand the result to a fresh LostLoadouts from Lost, and then look at its
 * list, its offers and its warnings. Saves are turned into text and parsed again before they are
 * read, so that only what was written can come back.
 */
using System.Text.Json.Nodes;

namespace Draskel.Accounts.Tests;

public class LoadoutTests
{
    [Fact]
    public void An_outfit_alone_is_nothing_to_lose()
    {
        var loadout = new LoadoutInfo { [EquipmentSlotType.Outfit] = GameData.Item("outfit_1") };
        Assert.True(loadout.IsEmpty());
        loadout[EquipmentSlotType.Action2] = GameData.Item("bandage");
        Assert.False(loadout.IsEmpty());
        Assert.Equal([loadout.QuickActionItem2], loadout.Gear);
    }

    [Fact]
    public void A_save_keeps_every_slot_and_what_only_a_newer_game_can_read()
    {
        var loadout = new LoadoutInfo { [EquipmentSlotType.Weapon] = GameData.Item("rifle"), [EquipmentSlotType.Passive2] = GameData.Item("runner") };
        loadout[EquipmentSlotType.Armor] = GameData.Item("vest");
        var saved = loadout.ToSave(GameData.Rules());
        // The rules know no item called shell, so the armor cannot be read and its slot comes back
        // empty.
        saved["armor"]!["id"] = "shell";

        var read = Read(saved);
        Assert.Equal((loadout.Weapon.Config, loadout.PassiveItem2.Config, true), (read.Weapon.Config, read.PassiveItem2.Config, read.Armor.IsNull()));

        // A later version can read the item. Its slot may be taken by then, so it lies in the backpack.
        var kept = read.ToSave(GameData.Rules());
        // ToSave wrote the unreadable record under unread. With an id that the rules know, the
        // next load finds an item in it.
        kept["unread"]![0]!["id"] = "plate";
        Assert.Equal("plate", GameData.Rules().ConfigOf(Assert.Single(Read(kept).Backpack))!.ItemId);

        static LoadoutInfo Read(JsonObject saved)
        {
            var read = new LoadoutInfo();
            read.FromSave(GameData.Rules(), JsonNode.Parse(saved.ToJsonString()));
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
        Assert.Equal((type, gems), lost.GetOffer(lost.All.Single()));
        // The payment is refused here. An offer of 0 gems succeeds all the same, while one of 45
        // fails.
        Assert.Equal(gems == 0, lost.TryRetrieve(lost.All.Single(), _ => false));
    }

    [Fact]
    public void A_fourth_lost_loadout_takes_the_place_of_one_that_was_bought_back_or_else_of_the_oldest()
    {
        var lost = Lost();
        foreach (var map in new[] { "first", "second", "third", "fourth" }) lost.Add(Wearing("rifle"), map, default);
        // There is room for three. The first one goes, and the indexes start from 0 again.
        Assert.Equal(["second 0", "third 1", "fourth 2"], lost.All.Select(loadout => $"{loadout.NameMap} {loadout.Index}"));
        Assert.Equal([true, false, false], lost.All.Select(lost.IsLastChance));
        Assert.True(lost.TryRetrieve(lost.All.ElementAt(1), _ => true));
        Assert.False(lost.TryRetrieve(lost.All.ElementAt(1), _ => true));
        // The third is bought back but still in the list. It will give way first, so no other is
        // in danger.
        Assert.DoesNotContain(lost.All, lost.IsLastChance);

        lost.Add(Wearing("rifle"), "fifth", default);
        Assert.Equal(["second", "fourth", "fifth"], lost.All.Select(static loadout => loadout.NameMap));
    }

    /// <summary>The old pistol is free for everybody, and what was in the backpack never comes back.</summary>
    [Fact]
    public void What_is_worth_nothing_takes_no_good_loadouts_place()
    {
        var lost = Lost();
        foreach (var gun in new[] { "arc_gun", "pistol_basic", "pistol_basic", "pistol_basic" }) lost.Add(Wearing(gun), gun, default);
        Assert.Equal(["arc_gun", "pistol_basic", "pistol_basic"], lost.All.Select(static loadout => loadout.NameMap));
        // The last pistol replaced the first one, not the older arc_gun, so the warning is now on
        // the older of the two pistols.
        Assert.Equal([false, true, false], lost.All.Select(lost.IsLastChance));

        // A loadout with nothing but a backpack is not kept at all.
        lost.Add(new() { Backpack = [GameData.Item("grenade")] }, "bag", default);
        Assert.Equal((3, null), (lost.All.Count, lost.OfLastRaid));
    }

    /// <summary>Older games also kept loadouts among the lost ones while they were still in a raid. The player gets these back for free.</summary>
    [Theory]
    [InlineData("IsRunning")]
    [InlineData("IsSetAside")]
    public void What_older_games_had_left_in_a_raid_can_be_got_back_for_nothing(string mark)
    {
        var lost = Lost();
        var kit = Wearing("arc_gun");
        kit.Backpack = [GameData.Item("grenade")];
        lost.Add(kit, "Desert", default);
        var saved = lost.ToSave();
        saved[0]![mark] = true;
        saved[0]!["LoadoutInfoSave"] = kit.ToSave(GameData.Rules(), withBackpack: true);
        // The second turn reads what the first one saved, which shows that the offer stays free
        // and the grenade stays in.
        for (var starts = 0; starts < 2; starts++)
        {
            lost.FromSave(JsonNode.Parse(saved.ToJsonString()));
            Assert.Equal((LoadoutRetrieval.TypeCollect.Free, 0), lost.GetOffer(lost.All.Single()));
            Assert.Equal(2, lost.All.Single().GetItems().Length);
            saved = lost.ToSave();
        }
    }

    private static LostLoadouts Lost() => new(GameData.Rules(), static _ => { });

    private static LoadoutInfo Wearing(string gear)
    {
        var loadout = new LoadoutInfo();
        // Each item goes into the first slot for its type, so of two names of one type only the
        // latter would be worn.
        foreach (var item in gear.Split(' ').Select(name => GameData.Item(name))) loadout[LoadoutSlot.For(item.Type).First().Slot] = item;
        return loadout;
    }
}
