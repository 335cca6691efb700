/*
 * Checks how an inventory grid places, refuses, removes, resizes and saves items. Each test builds
 * its own grid through GameData, acts on it, and then looks at the grid, its events or the
 * complaints its rules collected. Positions count from zero at the top left, with y growing
 * downwards.
 */
using System.Text.Json.Nodes;

namespace Draskel.Accounts.Tests;

public class GridTests
{
    [Theory]
    [InlineData("ring", false, 1, 14, true)]
    [InlineData("ring", false, 2, 14, false)]      // not bought yet
    [InlineData("heal_kit", false, 0, 14, false)]  // two high: below the grid
    [InlineData("heal_kit", true, 0, 14, true)]
    [InlineData("rifle", false, 2, 0, false)]      // beyond the right edge
    [InlineData("ring", false, -1, 0, false)]
    public void An_item_needs_cells_that_are_there(string item, bool turned, int x, int y, bool fits)
    {
        var grid = GameData.Grid(4, 15);
        // 58 cells at 4 to a row make 14 full rows and 2 cells in row 14, so x = 1 is the last
        // cell there. The heal kit fits at (0, 14) only when turned, as it then takes those two
        // cells.
        grid.Resize(58);

        Assert.Equal(fits, grid.CanAddItem(GameData.Item(item, turned), GameData.At(x, y)));
    }

    [Fact]
    public void An_item_may_move_over_its_own_cells_and_over_an_ignored_one()
    {
        var grid = GameData.Grid(4, 1);
        Assert.True(grid.TryAddItemReturn(GameData.Item("pistol"), out var pistol));
        Assert.True(grid.TryAddItemReturn(GameData.Item("ring"), out var ring));

        // The pistol lies on cells 0 and 1 and the ring on 2. Moving the pistol to 1 needs cells 1
        // and 2: the first is its own, so the ring alone stands in the way.
        Assert.False(grid.CanAddItem(pistol, GameData.At(1, 0)));
        Assert.True(grid.CanAddItem(pistol, GameData.At(1, 0), ring));
        Assert.False(grid.CanAddItem(GameData.Item("pistol"), GameData.At(0, 0)));
    }

    [Fact]
    public void Items_take_the_first_place_and_never_become_one_stack()
    {
        var grid = GameData.Grid(2, 2);
        var told = new List<(int, int)>();
        grid.OnItemAdded += item => told.Add((item.X, item.Y));

        // The coins fill the top row and the pistol the bottom one, so the rings find no room.
        // False means that something was left over; what did fit stays in the grid.
        Assert.False(grid.TryAddItems([GameData.Item("coin"), GameData.Item("coin"), GameData.Item("pistol"), GameData.Item("ring"), GameData.Item("ring")]));
        Assert.Equal([(0, 0), (1, 0), (0, 1)], told);
        Assert.Equal(3, grid.InventoryItems.Count);
    }

    [Fact]
    public void Removing_what_isnt_there_is_told_to_engineers_only()
    {
        var complaints = new List<string>();
        var grid = GameData.Grid(2, 2, GameData.Rules(complaints));
        grid.OnItemUpdated += () => Assert.Fail("nothing has changed");

        grid.RemoveItem(GameData.Item("ring", id: -77));

        Assert.Equal(["Item not found in inventory: -77"], complaints);
    }

    [Fact]
    public void Fewer_cells_never_cost_an_item()
    {
        var grid = GameData.Grid(4, 4);
        Assert.True(grid.TryAddItemAtPosition(GameData.Item("ring"), GameData.At(1, 2)));

        grid.Resize(4);

        // The ring at (1, 2) lies in cell 2 * 4 + 1 = 9, counted from zero. Resize therefore stops
        // at 10 cells, which need 3 rows, though 4 cells were asked for.
        Assert.Equal((10, 3), (grid.CountSlot, grid.CurrentSize.Y));
        Assert.False(grid.GetItem(GameData.At(1, 2)).IsNull());
    }

    [Fact]
    public void A_save_gives_back_all_items_and_keeps_those_that_nobody_can_read()
    {
        var grid = GameData.Grid(4, 4);
        Assert.True(grid.TryAddItems([GameData.Item("rifle"), GameData.Item("bandage")]));
        var saved = grid.ToSave();
        saved["items"]!.AsArray()[1]!["id"] = "thing_of_tomorrow";

        var read = new ClientInventory(GameData.Rules());
        read.FromSave(JsonNode.Parse(saved.ToJsonString())!.AsObject());

        Assert.Equal("rifle", GameData.Rules().ConfigOf(Assert.Single(read.InventoryItems))!.ItemId);
        // Equal text shows that the unknown record is written back unchanged and in its place,
        // although it is not among InventoryItems.
        Assert.Equal(saved.ToJsonString(), read.ToSave().ToJsonString());
    }
}
