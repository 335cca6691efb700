using System.Numerics;
using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;

namespace Draskel.Art;

/// <summary>The small health bar over a character's head.</summary>
public static class OverheadHealthBar
{
    public static void Draw(Painter paint, Vector2 centre, float width, float life) =>
        Draw(paint, Rect.Around(centre, width, 8), life, Theme.Danger, 0);

    /// <summary><c>ghost</c>: health that was just lost stays visible for a moment, as a pale part of the bar. This is where that part ends, from 0 to 1 (see
    /// <c>Bar.Ghost</c>).</summary>
    public static void Draw(Painter paint, Rect area, float life, Color color, float ghost)
    {
        paint.Fill(area.Inset(-2), 6, Theme.Ink.Fade(.85f));
        if (ghost > life) paint.Fill(area with { Width = area.Width * ghost }, 4, color.Lighter(.7f));
        paint.Fill(area with { Width = MathF.Max(8, area.Width * life) }, 4, new Ramp(color.Lighter(.15f), color));
    }
}
