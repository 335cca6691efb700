using Draskel.Engine;
using Draskel.Engine.Themes;
using Draskel.Simulation;

namespace Draskel.Client.Gallery.Samples;

/// <summary>240 things in one grid, more than any screen of the game shows: to measure what they cost.</summary>
static class Tiles
{
    const int Columns = 20, Rows = 12;

    static readonly string[] things =
        ["ring", "watch", "grenade", "bandage", "runner", "dasher_boots", "reload_kit", "scouter", "pills", "knife", "smoke", "detonator"];

    [Scene("look/tiles")]
    static Node Build()
    {
        var grid = new ClientInventory(GameAssets.Rules);
        grid.InitClientInventory(ClientInventory.TypeInventory.All, new() { x = Columns, y = Rows });
        for (var i = 0; i < Columns * Rows; i++)
        {
            var item = GameAssets.Find<ItemConfig>(things[i * 7 % things.Length]);
            grid.TryAddItem(ItemConfigs.Make(item), out _);
        }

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
