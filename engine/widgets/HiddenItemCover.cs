using System.Numerics;
using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;

namespace Draskel.Engine.Widgets;

/// <summary>Covers an item that the player hasn't found yet. Of the item, it shows only the size.</summary>
public static class HiddenItemCover
{
    private const float Radius = 40, LiftLength = .25f;

    private static readonly Ramp Steel = new(Theme.Second.Darker(.06f), Theme.Raised);

    /// <summary><c>progress</c>: how far the search for the item has come, from 0 to 1. Zero: the search hasn't begun.</summary>
    public static void Draw(Painter paint, Rect cells, float progress = 0)
    {
        var area = cells.Inset(Slot.Gap);
        paint.Blur(area.Moved(0, 4), Theme.Round, 8, Theme.Shade.Fade(.5f));
        paint.Fill(area, Theme.Round, Steel);
        paint.LitEdge(area, Theme.Round, .22f, .04f);
        if (progress <= 0)
        {
            paint.Text(Theme.Display, "?", cells.Centre - new Vector2(4, 0), Theme.Muted, Align.Centre);
            return;
        }

        paint.Stroke(area, Theme.Round, Theme.Border, Theme.Own);
        paint.Disc(cells.Centre, Radius, Theme.Ink.Fade(.55f));
        paint.Ring(cells.Centre, Radius, Theme.Gauge, Theme.White.Fade(.12f));
        paint.Arc(cells.Centre, Radius, Theme.Gauge, progress, Theme.Own);
        paint.Icon(Icon.Search, Theme.SmallIcon, cells.Centre, Theme.Text);
    }

    /// <summary>Draws the cover while it lifts off an item that was just found.</summary>
    public static void DrawLifting(Painter paint, Rect cells, float age)
    {
        var way = Easing.OutCubic(age / LiftLength);
        if (way >= 1) return;
        using var lifted = paint.Scaled(cells.Centre, 1 + .15f * way);
        using var faded = paint.Faded(1 - way);
        Draw(paint, cells, 1);
    }
}
