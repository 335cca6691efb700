using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// What found no room in the stash. It is moved there by hand, or goes for scraps.
public static class NoSpacePanel
{
    public const float Width = 640, Height = 944;
    const int Columns = 4, Rows = 15;

    public static UiRect Build(At at, JuicyButton scrapAll, params ReadOnlySpan<UiRect> items) => new("No more space", at)
    {
        new Plate(), HudParts.Drawing(PaintWords),
        new UiRect("Window", At.Full(20, 176, 20, 136))
        {
            Clips = true,
            Components = { new Scroll(), new ScrollBar() },
            Children = { ItemCells.Build(0, 0, Columns, Rows, Slot.Cell, items) },
        },
        new UiRect("Scrap all", At.Bottom(0, 68, Width - 48, 88)) { scrapAll },
    };

    static void PaintWords(Painter paint, Rect area)
    {
        var (disc, x) = (new Vector2(area.X + 60, area.Y + 60), area.X + 112);
        paint.Disc(disc, 36, new Ramp(Theme.Gold.Lighter(.25f), Theme.Gold));
        paint.LitEdge(Rect.Around(disc, 72), 36, .5f, 0, Theme.Border);
        paint.Icon(Icon.Warning, Theme.MediumIcon, disc - new Vector2(0, 2), Theme.OnAccent);
        paint.Text(Theme.Title, "No more space", new(x, area.Y + 44), Theme.Text);
        paint.Text(Theme.Caption, "Your stash is full", new(x, area.Y + 82), Theme.Muted.Lighter(.1f));
        paint.Text(Theme.Body, "Drag these into free cells, or scrap them all.", new(area.X + 24, area.Y + 138), Theme.Text);
    }
}
