using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// Coins and trinkets, and the gold that each has brought.
public static class SoldPanel
{
    public const float Width = 640, Height = 248, Cell = 120;
    const int Columns = 5;

    public static UiRect Build(At at, int sum, params ReadOnlySpan<UiRect> items)
    {
        var panel = NotedPanel.Build("Sold", "", at);
        panel.Add(new UiRect("Sum", At.TopRight(-144, -40, 240, 60))
        {
            new Text
            {
                Value = $"+{sum:N0} <sprite name=gold>", Style = Theme.Title, Color = Theme.Gold.Lighter(.12f), Align = Corner.Right,
            },
        });
        panel.Add(ItemCells.Build(20, NotedPanel.Top, Columns, 1, Cell, items));
        return panel;
    }

    /// X: the cell in which it begins.
    public static UiRect Item(ItemLook look, int gold, int x, int columns = 1)
    {
        var tile = ItemCells.Item(look, Cell, x, 0, columns);
        tile.Add(HudParts.Drawing((paint, area) => Proceeds.Draw(paint, area, gold, Icon.Coins, Theme.Gold)));
        return tile;
    }
}
