/*
 * Checks single items: writing and reading their records, picking random ones by type and rarity,
 * and pricing them as scrap. The first two tests go through ItemRecord, the others through an
 * ItemCatalogue built on fresh rules and the wallet's scraps resource.
 */
using System.Text.Json.Nodes;

namespace Draskel.Accounts.Tests;

public class ItemTests
{
    [Fact]
    public void A_saved_item_keeps_charges_levels_and_place()
    {
        var rules = GameData.Rules();
        var armor = GameData.Item("vest", turned: true) with { X = 2, Y = 3 };
        armor.Data.Armor.Level = 4;
        var grenade = GameData.Item("grenade");
        grenade.Data.QuickActionItem.CurrentCharges = 3;
        grenade.Data.QuickActionItem.TimeSinceLastUse = Fixed.Ratio(3, 2);

        // The two items cover different data: the vest its level, place and rotation, the grenade
        // its charges and a time of 1.5, held as a Fixed ratio so that it can be compared exactly.
        var first = ItemRecord.Read(rules, ItemRecord.Write(rules, armor)!);
        var second = ItemRecord.Read(rules, ItemRecord.Write(rules, grenade)!);

        Assert.Equal((armor.X, armor.Y, true, 4), (first.X, first.Y, (bool)first.IsRotated, first.Data.Armor.Level));
        Assert.Equal((3, Fixed.Ratio(3, 2)), (second.Data.QuickActionItem.CurrentCharges, second.Data.QuickActionItem.TimeSinceLastUse));
        // Instance numbers count downwards, so the item that came later has the lower one.
        Assert.True(second.InstanceId < first.InstanceId, "each has a number of its own");
    }

    /// <summary>
    /// In order: a negative place, a missing x, text for a number, no id, and a list where an
    /// object belongs. ThrowsAny also accepts derived exceptions, so the kinds of damage need not
    /// fail in the same way.
    /// </summary>
    [Theory]
    [InlineData("""{"id":"rifle","stackSize":1,"x":-1,"y":0,"rotated":false}""")]
    [InlineData("""{"id":"rifle","stackSize":1,"y":0,"rotated":false}""")]
    [InlineData("""{"id":"rifle","stackSize":"one","x":0,"y":0,"rotated":false}""")]
    [InlineData("""{"stackSize":1,"x":0,"y":0,"rotated":false}""")]
    [InlineData("[7]")]
    public void Damaged_records_are_refused(string record) =>
        Assert.ThrowsAny<Exception>(() => ItemRecord.Read(GameData.Rules(), JsonNode.Parse(record)!));

    [Fact]
    public void What_a_rarity_lacks_is_taken_from_the_next_lower_one()
    {
        var complaints = new List<string>();
        var rules = GameData.Rules(complaints);
        var items = new ItemCatalogue(rules, new Wallet(rules.Assets).Scraps.ResourceData);

        Assert.Equal("statue", rules.ConfigOf(items.GetRandomItemOfType([ItemType.Trinket], Rarity.Rare, true))!.ItemId);
        Assert.Equal(Rarity.Epic, rules.ConfigOf(items.GetRandomItemOfType([ItemType.Armor], Rarity.Epic, true))!.Rarity);
        // With no drone at any rarity, the search goes down from Epic to Common and gives back a
        // null item. The complaint therefore names Common, and comes once rather than for each
        // rarity tried.
        Assert.True(items.GetRandomItemOfType([ItemType.Drone], Rarity.Epic, true).IsNull());
        Assert.Equal(["Failed Adjusting for type: Drone and rarity: Common"], complaints);
    }

    /// <summary>
    /// Fractions are dropped: the plain rifle is worth 3 * 4 = 12, nine tenths of which is 10.8, so
    /// it pays 10.
    /// </summary>
    [Theory]
    [InlineData("rifle", 0, 10)]   // 4 scraps for each of 3 cells, and nine tenths of that
    [InlineData("rifle", 2, 33)]   // and both upgrades
    [InlineData("vest", 2, 33)]
    [InlineData("exo", 0, 270)]
    [InlineData("coin", 0, 0)]
    public void Scrapping_pays_for_cells_and_upgrades(string name, int level, int scraps)
    {
        var rules = GameData.Rules();
        var items = new ItemCatalogue(rules, new Wallet(rules.Assets).Scraps.ResourceData);
        var item = GameData.Item(name);
        // Improved returns the better item, so its result must be assigned. Level 0 skips the loop
        // and prices the item as made.
        for (var star = 0; star < level; star++) item = item.Improved();

        Assert.Equal(scraps, items.GetScrapPrice(item).Amount);
    }
}
