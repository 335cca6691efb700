using System.Numerics;
using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;

namespace Draskel.Engine.Widgets;

/// <summary>Small marks on the corners of other things.</summary>
public static class CornerBadge
{
    public const float Height = 32;

    /// <summary>A dark tag that ends at the given corner, such as the size of a stack.</summary>
    public static void Draw(Painter paint, Vector2 bottomRight, TemporaryText text)
    {
        var width = paint.Width(Theme.Caption, text.Text) + 16;
        var area = new Rect(bottomRight.X - width, bottomRight.Y - Height, width, Height);
        paint.Fill(area, Theme.Tight, Theme.Ink.Fade(.86f));
        paint.Text(Theme.Caption, text, area.Centre, Theme.Text, Align.Centre);
    }

    /// <summary>"New", flush in the top right corner.</summary>
    public static void DrawNew(Painter paint, Vector2 topRight)
    {
        var area = new Rect(topRight.X - 68, topRight.Y, 68, Height);
        paint.Fill(area, Theme.Round, new Ramp(Theme.Accent.Lighter(.2f), Theme.Accent));
        paint.Text(Theme.Caption, "New", area.Centre, Theme.OnAccent, Align.Centre);
    }

    /// <summary>A count that sits on a corner and pops when it changes.</summary>
    public static void DrawBadge(Painter paint, Vector2 centre, int count, float sinceChange = 1) =>
        DrawBadge(paint, centre, $"{count}", sinceChange);

    public static void DrawBadge(Painter paint, Vector2 centre, TemporaryText text, float sinceChange)
    {
        using var popped = paint.Scaled(centre, 1 + .25f * Easing.Pulse(sinceChange / MotionTimes.Panel));
        var area = Rect.Around(centre, 24 + 12 * text.Text.Length, Height);
        paint.Blur(area.Moved(0, 3), 16, 6, Theme.Shade.Fade(.4f));
        paint.Fill(area, 16, new Ramp(Theme.Accent.Lighter(.12f), Theme.Accent));
        paint.Text(Theme.Caption, text, centre, Theme.OnAccent, Align.Centre);
    }
}
