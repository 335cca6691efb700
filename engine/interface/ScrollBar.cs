using Draskel.Engine.Drawing;
using Draskel.Engine.Widgets;

namespace Draskel.Engine;

/// <summary>Shows how much more there is, beside the scroll view on the same node.</summary>
public class ScrollBar : Graphic
{
    public ScrollBar() => HitTarget = false;

    protected internal override void Paint(Painter paint, Rect area)
    {
        if (Node.Get<ScrollArea>() is not { } scroll || scroll.Viewport.Children.Count == 0) return;
        float room = scroll.Viewport.Size.Y, length = scroll.Content.Size.Y;
        PaintedScrollBar.DrawBar(paint, area, (1 - scroll.Normalized.Y) * (length - room), length, scroll.Movement);
    }
}
