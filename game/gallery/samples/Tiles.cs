/*
 * Fills a 20 by 12 inventory with items picked in rotation and shows it through one InventoryView
 * over a gradient.
 */
using Draskel.Engine;
using Draskel.Engine.Themes;
using Draskel.Simulation;

namespace Draskel.Client.Gallery.Samples;

/// <summary>240 things in one grid, more than any screen of the game shows: to measure what they cost.</summary>
internal static class Tiles
{
    private const int Columns = 20, Rows = 12;

    private static readonly string[] Things =
        ["ring", "watch", "grenade", "bandage", "runner", "dasher_boots", "reload_kit", "scouter", "pills", "knife", "smoke", "detonator"];

    [Scene("look/tiles")]
    private static Node Build()
    {
        var grid = new ClientInventory(GameAssets.Rules);
        grid.InitClientInventory(ClientInventory.TypeInventory.All, new() { X = Columns, Y = Rows });
        for (var i = 0; i < Columns * Rows; i++)
        {
            // Steps of 7 through 12 names reach each name before any repeats, since 7 and 12 share
            // no divisor: 0, 7, 2, 9 and so on.
            var item = GameAssets.Find<ItemConfig>(Things[i * 7 % Things.Length]);
            grid.TryAddItem(ItemConfigs.Make(item), out _);
        }

        // Has to match the 88 in the grid's size below, which comes to 1760 by 1056.
        var view = new InventoryView { Cell = 88 };
        view.SetInventory(grid);
        return new()
        {
            new UiRect("Screen")
            {
                new Canvas(), new Image { Gradient = new(Theme.Room.Top, Theme.Room.Bottom), GradientVertical = true },
                new UiRect("Grid", At.Size(Columns * 88, Rows * 88)) { view },
            },
        };
    }
}
