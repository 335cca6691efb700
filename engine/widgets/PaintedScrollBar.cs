using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;

namespace Draskel.Engine.Widgets;

/// <summary>Draws a scroll bar: a thin bar beside an area that shows only a part of its contents.</summary>
public static class PaintedScrollBar
{
    private const float BarWidth = 6, ShortestBar = 48;

    /// <summary><c>moving</c>: 1 while it scrolls. The bar is faint at rest.</summary>
    public static void DrawBar(Painter paint, Rect window, float offset, float contentHeight, float moving = 0)
    {
        if (contentHeight <= window.Height) return;

        var length = MathF.Max(ShortestBar, window.Height * window.Height / contentHeight);
        var way = Math.Clamp(offset / (contentHeight - window.Height), 0, 1) * (window.Height - length);
        var bar = new Rect(window.Right + 5, window.Y + way, BarWidth, length);
        paint.Fill(bar, BarWidth / 2, Theme.Muted.Fade(.55f + .45f * moving));
    }
}
