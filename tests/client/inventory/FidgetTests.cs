using System.Numerics;

namespace Draskel.Client.Tests;

/// <summary>Random clicks, drags and keys at the stash, faster than any tile moves. Nothing can be scrapped there, since the shop isn't open yet.</summary>
public sealed class FidgetTests : InventoryTest
{
    private static readonly string[] Things = ["pistol", "smg", "shotgun", "machete", "lmg", "harpoon", "vest", "exo", "grenade", "heal_kit", "runner"];

    private Random _dice = new(0);

    [Theory]
    [InlineData(10)]
    [InlineData(16)]
    public void Nothing_gets_lost_or_is_shown_where_it_does_not_lie(int seed)
    {
        _dice = new(seed);
        StartAtHome();
        LearnMoves();
        OpenStash([.. Enumerable.Range(0, 12).Select(_ => One(Things))]);
        Frame(60);
        var owned = Owned();
        for (var step = 0; step < 40; step++)
        {
            string[] deeds = [.. Enumerable.Range(0, _dice.Next(1, 4)).Select(_ => Fidget())];
            Frame(90);
            if (!Screen<PlayerStashScreen>().IsOpen) Screen<PlayerStashScreen>().Show();
            Input.Mouse = default;
            Frame(30);
            Assert.True(owned.SequenceEqual(Owned()), $"{string.Join(", ", deeds)}: {string.Join(" ", owned)} became {string.Join(" ", Owned())}");
            foreach (var tile in Scenes.FindAll<InventoryItemView>()) Assert.True(IsInPlace(tile), $"{string.Join(", ", deeds)}: {tile.Config.ItemId} is in the wrong place");
        }
    }

    private static string[] Owned() => [.. Stash.Items.Concat(new LoadoutInfo(Q.Me, Q.FV).Items).Select(static item => ItemConfigs.ConfigOf(item)!.ItemId).Order()];

    /// <summary>Whether the tile's upper left cell is the one in which its item lies.</summary>
    private static bool IsInPlace(InventoryItemView tile)
    {
        if (tile.InventoryView is not { } grid) return tile.Holder != null;
        var corner = new Vector3(grid.Cell - tile.CoveredSize.X, tile.CoveredSize.Y - grid.Cell, 0) / 200;
        return grid.CellAt(UiCamera.ToScreen(tile.Rectangle.Position + corner)) is not { } cell || (cell.X, cell.Y) == (tile.InventoryItem.X, tile.InventoryItem.Y);
    }

    private string Fidget()
    {
        if (Scenes.FindAll<InventoryItemView>() is not { Length: > 0 } tiles || _dice.Next(8) == 0)
        {
            var key = One([Key.B, Key.Escape]);
            Strike(key);
            return $"{key}";
        }

        var (tile, way) = (One(tiles), _dice.Next(6));
        var name = tile.Config.ItemId;
        if (way > 3)
        {
            for (var i = 0; i < 2 * (way - 2); i++)
            {
                (Input.Mouse, Input.LeftButton) = (At(tile), i % 2 == 0);
                Frame(2);
            }
            return $"{name} clicked {way - 2} times";
        }

        Component[] goals = way == 0 ? Scenes.FindAll<EquipmentSlotView>() : way == 1 ? Scenes.FindAll<InventoryView>() : tiles;
        if (goals.Length == 0) goals = tiles;
        var goal = One(goals);
        Hold(At(tile), At(goal) + new Vector2(_dice.Next(-150, 150), _dice.Next(-150, 150)) * (way == 1 ? 1 : 0));
        if (_dice.Next(3) == 0) Strike(One([Key.Q, Key.Q, Key.Escape, Key.B]));
        Input.LeftButton = false;
        Frame(_dice.Next(1, 20));
        return $"{name} dragged to {goal.Node.Name}";
    }

    private T One<T>(IReadOnlyList<T> all) => all[_dice.Next(all.Count)];
}
