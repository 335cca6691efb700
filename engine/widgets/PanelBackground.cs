using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;

namespace Draskel.Engine.Widgets;

/// <summary>Draws the backgrounds, shadows and lit edges of panels, buttons and other parts of the interface.</summary>
public static class PanelBackground
{
    /// <summary>The shadow of what lies flat, such as buttons.</summary>
    public static void LowShadow(this Painter paint, Rect area, float radius, float alpha = .42f) =>
        paint.Blur(area.Moved(0, 5), radius, 12, Theme.Shade.Fade(alpha));

    /// <summary>The shadow of what floats, such as panels.</summary>
    public static void HighShadow(this Painter paint, Rect area, float radius) =>
        paint.Blur(area.Moved(0, 14), radius, 36, Theme.Shade.Fade(.55f));

    public static void Panel(this Painter paint, Rect area)
    {
        paint.HighShadow(area, Theme.Wide);
        paint.Fill(area, Theme.Wide, Theme.Panel);
        paint.LitEdge(area, Theme.Wide, .13f, .03f);
    }

    /// <summary>The ground of what is shown over the world.</summary>
    public static void Glass(this Painter paint, Rect area, float radius = Theme.Round)
    {
        paint.Blur(area.Moved(0, 4), radius, 10, Theme.Shade.Fade(.30f));
        paint.Fill(area, radius, Theme.Glass);
        paint.LitEdge(area, radius, .12f, .02f);
    }

    /// <summary>A darker field in a panel, for a row or a group.</summary>
    public static void Field(this Painter paint, Rect area, float radius = Theme.Round) =>
        paint.Fill(area, radius, Theme.Ink.Fade(.5f));

    /// <summary>The light that catches on an upper edge: it makes things look moulded.</summary>
    public static void LitEdge(
        this Painter paint, Rect area, float radius, float top, float bottom, float width = Theme.Edge, float lean = 0) =>
        paint.Stroke(area, radius, width, new Ramp(Theme.White.Fade(top), Theme.White.Fade(bottom)), lean);
}
