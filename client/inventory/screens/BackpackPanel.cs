using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// What the player carries: the backpack, the pocket below it, and a place to drop things on the ground.
public static class BackpackPanel
{
    public const float Width = 632, Height = 800;
    const int Columns = 4, Rows = 3, PocketColumns = 3;
    const float Left = 16, PocketTop = 576;

    /// Filled: "8 / 12".
    public static UiRect Build(At at, string filled, ReadOnlySpan<UiRect> items, params ReadOnlySpan<UiRect> pocket)
    {
        var panel = NotedPanel.Build("Backpack", filled, at);
        panel.Add(ItemCells.Build(Left, NotedPanel.Top, Columns, Rows, Slot.Cell, items));
        panel.Add(new UiRect("Pocket", At.TopLeft(170, -556, 300, 32))
        {
            new Text { Value = "Pocket", Style = Theme.Caption, Color = Theme.Muted.Lighter(.1f), Align = Corner.Left },
        });
        panel.Add(ItemCells.Build(Left, PocketTop, PocketColumns, 1, Slot.Cell, pocket));
        panel.Add(new UiRect("Drop", At.TopLeft(Left + 3.5f * Slot.Cell, -PocketTop - Slot.Cell / 2, Slot.Cell, Slot.Cell))
        {
            new Painted(PaintDrop),
        });
        panel.Add(new UiRect("Hints", At.Bottom(0, 36, Width - 40, 32)) { HudParts.Drawing(PaintHints) });
        return panel;
    }

    static void PaintDrop(Painter paint, Rect cell)
    {
        var area = cell.Inset(Slot.Gap);
        paint.Field(area);
        paint.Stroke(area, Theme.Round, Theme.Border, Theme.Muted.Fade(.5f));
        paint.Icon(Icon.Trash, Theme.LargeIcon, area.Centre - new Vector2(0, 18), Theme.Muted.Lighter(.1f));
        paint.Text(Theme.Caption, "Drop", area.Centre + new Vector2(0, 38), Theme.Muted.Lighter(.2f), Align.Centre);
    }

    /// For players with a mouse.
    static void PaintHints(Painter paint, Rect area)
    {
        if (Fingers.IsTouch) return;
        var (y, color) = (area.Centre.Y, Theme.Muted.Lighter(.1f));
        paint.Text(Theme.Caption, "Double click: equip", new(area.X, y), color);
        var width = paint.Text(Theme.Caption, "Turn while held", new(area.Right, y), color, Align.Right);
        KeyCap.Draw(paint, new(area.Right - width - 28, y), "Q", color);
    }
}
