/*
 * Fills a Stash and checks where each item ends up: in the grid of its kind, in Overflow, as gold,
 * or nowhere. New builds the stash and connects it to the two counters, which start at zero for
 * each test, because xUnit creates the class anew for each one. The tests of saves change the JSON
 * between ToSave and FromSave, to imitate older or damaged saves.
 */
using System.Text.Json.Nodes;

namespace Draskel.Accounts.Tests;

public class StashTests
{
    private int _gold;
    /// <summary>
    /// Also counts what New causes while it fills the stash, so a test that needs an exact number
    /// has to reset it first.
    /// </summary>
    private int _marksTold;

    private Stash New(params string[] items)
    {
        var stash = new Stash(GameData.Rules(), gold => _gold += gold);
        stash.OnNewItemsUpdated += () => _marksTold++;
        stash.AddInventoryItems(items.Select(name => GameData.Item(name)));
        return stash;
    }

    /// <summary>
    /// Sorted by name, so that tests compare which items there are, and how many of each, but not
    /// where they lie.
    /// </summary>
    private static string[] Names(IEnumerable<InventoryItem> items) => [.. items.Select(item => GameData.Rules().ConfigOf(item)!.ItemId).Order()];

    [Fact]
    public void Each_kind_has_its_grid_and_what_is_only_worth_money_becomes_gold()
    {
        var stash = New("rifle", "vest", "bandage", "runner", "outfit_1", "keycard", "heal");
        stash.AddInventoryItems([GameData.Item("coin") with { StackSize = 25 }, GameData.Item("ring") with { StackSize = 3 }]);

        Assert.Equal(25 + 40, _gold);
        // Single fails if a grid is empty or holds two items. So this also proves that heal, coin
        // and ring lie in no grid. The names follow the order of Inventories.
        Assert.Equal(["rifle", "vest", "bandage", "runner", "outfit_1", "keycard"], stash.Inventories.Select(grid => Names(grid.InventoryItems).Single()));
        // The outfit and the keycard lie in their grids too, but aren't marked as new.
        Assert.Equal(["bandage", "rifle", "runner", "vest"], Names(stash.NewItems));
        Assert.Null(stash.GetInventory(ItemType.Utility));
    }

    [Fact]
    public void What_fits_after_a_quarter_turn_needs_no_room_made_for_it()
    {
        var stash = New();
        // Fills the grid for weapons until no further smg fits, so that the only room is the gap
        // made below.
        for (var smg = GameData.Item("smg"); stash.CanAddItem(smg); smg = GameData.Item("smg")) stash.Keep([smg]);
        var inColumn = stash.WeaponInventory.InventoryItems.Where(item => item.X == 2 && item.Y < 3);
        // The array is needed because inColumn is a lazy query over the very list from which
        // RemoveItem takes.
        foreach (var smg in inColumn.ToArray()) stash.WeaponInventory.RemoveItem(smg);
        var told = 0;
        stash.OnNoMoreSpace += _ => told++;

        Assert.True(stash.CanAddItem(GameData.Item("shotgun")));
        stash.Keep([GameData.Item("shotgun"), GameData.Item("shotgun"), GameData.Item("shotgun")]);
        // Of three shotguns, two fit into the gap, both turned, and the third one waits in
        // Overflow. Listeners are told once.
        Assert.Equal(2, stash.WeaponInventory.InventoryItems.Count(item => item.IsRotated));
        Assert.Equal((1, 1), (told, stash.Overflow.InventoryItems.Count));
    }

    [Fact]
    public void What_finds_no_place_waits_and_is_told_once_for_all()
    {
        var stash = New();
        var told = new List<int>();
        stash.OnNoMoreSpace += items => told.Add(items.Count);

        stash.AddInventoryItems(Enumerable.Range(0, 40).Select(_ => GameData.Item("sniper")));

        var kept = stash.WeaponInventory.InventoryItems.Count;
        var left = stash.Overflow.InventoryItems.Count;
        Assert.Equal((10, 30), (kept, left));
        Assert.Equal([30], told);

        // Frees three places, which TryMakeRoom fills from Overflow: the grid is back at 10, and
        // 30 - 3 = 27 still wait.
        foreach (var item in stash.WeaponInventory.InventoryItems[..3]) stash.WeaponInventory.RemoveItem(item);
        stash.TryMakeRoom();
        Assert.Equal((10, 27), (stash.WeaponInventory.InventoryItems.Count, stash.Overflow.InventoryItems.Count));
    }

    /// <summary>Items that find no place: <c>AddInventoryItems</c> loses outfits and utilities. <c>AddInventoryItemsReturn</c> loses only outfits, and returns
    /// all others.</summary>
    [Theory]
    [InlineData("outfit_1", 14, 0, 0)]
    [InlineData("keycard", 60, 0, 1)]
    [InlineData("pistol", 20, 1, 1)]
    public void A_full_grid(string item, int places, int waiting, int answered)
    {
        // One item more than the grid holds: of 21 pistols, 20 lie in the grid and 1 waits, while
        // the fifteenth outfit is lost.
        var stash = New([.. Enumerable.Repeat(item, places + 1)]);
        Assert.Equal((places, waiting), (stash.Inventories.Sum(grid => grid.InventoryItems.Count), stash.Overflow.InventoryItems.Count));
        Assert.Equal(answered, stash.AddInventoryItemsReturn([GameData.Item(item)]).Count);
    }

    /// <summary>A reward that finds no room waits in <c>Overflow</c>. So does an outfit, though other outfits without room are lost.</summary>
    [Fact]
    public void A_reward_without_room_waits()
    {
        var stash = New([.. Enumerable.Repeat("outfit_1", 14)]);
        // The two nulls stand for services that a reward of a single item doesn't touch. If
        // CollectReward comes to use them for items, this test breaks.
        new Rewards(GameData.Rules(), null!, null!, stash).CollectReward(new() { Item = GameData.Item("outfit_2").Config });
        Assert.Equal(["outfit_2"], Names(stash.Overflow.InventoryItems));
    }

    [Fact]
    public void A_mark_goes_with_the_place_and_kind_that_was_looked_at()
    {
        var stash = New("pistol", "pistol");
        stash.SanitizeInstanceIds();
        _marksTold = 0;

        stash.RemoveNewItems(stash.WeaponInventory.InventoryItems[1]);

        // Y * 4 + X numbers the cells of a grid that is 4 wide. Cell 0 still has its mark, so the
        // second pistol lost its own, although both are of the same kind.
        Assert.Equal((0, 1), (stash.NewItems.Single().Y * 4 + stash.NewItems.Single().X, _marksTold));
    }

    [Fact]
    public void A_save_keeps_places_marks_and_what_waits()
    {
        var stash = New([.. Enumerable.Repeat("sniper", 12), "vest", "grenade"]);
        stash.RemoveNewItems(stash.ArmorInventory.InventoryItems);
        var saved = stash.ToSave().ToJsonString();

        var read = New();
        read.FromSave(JsonNode.Parse(saved)!);

        Assert.Equal(saved, read.ToSave().ToJsonString());
        // Of 12 snipers, 10 fit and 2 wait. Those 10 and the grenade make 11 marks: the vest has
        // been looked at, and what waits has none.
        Assert.Equal((2, 11), (read.Overflow.InventoryItems.Count, read.NewItems.Count));
    }

    /// <summary>Two guns lie side by side. In the save, the second one has become as wide as the grid, and the vest lies below the end of its grid.</summary>
    [Fact]
    public void What_no_longer_fits_where_it_lay_finds_another_place()
    {
        var stash = New("smg", "smg", "pistol", "vest");
        var saved = stash.ToSave();
        saved["weaponInventory"]!["items"]![1]!["id"] = "sniper";
        saved["armorInventory"]!["items"]![0]!["y"] = 77;

        // Loads into the stash that still holds the four items. FromSave has to replace them, or
        // each name would appear twice.
        stash.FromSave(JsonNode.Parse(saved.ToJsonString())!);

        Assert.Equal(["pistol", "smg", "sniper", "vest"], Names(stash.Inventories.SelectMany(grid => grid.InventoryItems)));
        Assert.Equal(0, stash.UnreadCount);
    }

    /// <summary>Since the player last saved, designers have enlarged the grid for weapons from 32 cells to 40. By a skill he has 8 more.</summary>
    [Fact]
    public void A_larger_stash_is_larger_for_those_who_have_begun_before()
    {
        var saved = New("rifle").ToSave();
        var weapons = saved["weaponInventory"]!;
        (weapons["sizeY"], weapons["sizeCurrentY"], weapons["CountSlot"]) = (8, 10, 40);
        var stash = New();
        // The second round loads what the first one has saved. The 8 cells of the skill must be
        // added to the new 40 only once: 48 cells in 12 rows, not 56.
        for (var starts = 0; starts < 2; starts++)
        {
            stash.FromSave(JsonNode.Parse(saved.ToJsonString())!);
            Assert.Equal((40, 48, 12), (stash.WeaponInventory.BasicCountSlots(), stash.WeaponInventory.CountSlot, stash.WeaponInventory.CurrentSize.Y));
            saved = stash.ToSave();
        }
    }

    /// <summary>In old saves, the stash is one list, which could have any length.</summary>
    [Fact]
    public void An_old_save_loses_nothing()
    {
        string[] names = [.. Enumerable.Repeat("rifle", 50), .. Enumerable.Repeat("outfit_1", 20), "vest", "keycard"];
        // No grid reaches as far as 1000, so the old places are useless and each item needs a new
        // one.
        var list = new JsonArray([.. names.Select(name => ItemRecord.Write(GameData.Rules(), GameData.Item(name) with { X = 1000, Y = 1000 }))]);
        list.Add(new JsonObject { ["id"] = "thing_of_tomorrow", ["stackSize"] = 1 });

        var stash = New();
        stash.FromSave(list);

        // Items also includes what waits. Of 20 outfits only 14 fit, but here the others aren't
        // lost, unlike those that are added in play.
        Assert.Equal(names.Order(), Names(stash.Items));
        Assert.Equal((1, 0), (stash.UnreadCount, stash.NewItems.Count));
        // A record that can't be read is counted, kept and written again, so a later game that
        // knows the item can still read it.
        Assert.Contains("thing_of_tomorrow", stash.ToSave().ToJsonString());
    }
}
