using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;

namespace Draskel.Art;

/// <summary>A stick on the screen. With a mouse it is only a faint hint; on a touch screen it is more than twice as opaque.</summary>
public static class ThumbStick
{
    public static void DrawBackground(Painter paint, Rect area, bool isUnderThumb)
    {
        paint.Disc(area.Centre, area.Width / 2, Theme.Ink.Fade(isUnderThumb ? .4f : .16f));
        paint.Ring(area.Centre, area.Width / 2, Theme.Border, Theme.White.Fade(isUnderThumb ? .5f : .22f));
    }

    public static void DrawHandle(Painter paint, Rect area, bool isUnderThumb) =>
        paint.Disc(area.Centre, area.Width / 2, Theme.White.Fade(isUnderThumb ? .5f : .2f));
}
