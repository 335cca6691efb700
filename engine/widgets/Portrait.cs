using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;

namespace Draskel.Engine.Widgets;

/// <summary>A face on a small tray. Hats reach over the tray's upper edge, so that the speaker seems nearer.</summary>
public static class Portrait
{
    private const float Overhang = 36;

    /// <summary><c>picture</c>: a face such as "face/jess".</summary>
    public static void Draw(Painter paint, Rect tray, string picture)
    {
        paint.Fill(tray, Theme.Round, new Ramp(Theme.Own.Darker(.50f), Theme.Own.Darker(.78f)));
        paint.Blur(tray.Inset(.3f * tray.Width), .2f * tray.Width, .3f * tray.Width, Theme.Own.Lighter(.3f).Fade(.35f));
        DrawEdge(paint, tray);
        paint.Picture(picture, tray.Inset(4, -Overhang, 4, 2));

        // The edge is drawn again over the shoulders: their picture is square below.
        using var low = paint.Clipped(tray.Inset(-2, .6f * tray.Height, -2, -2));
        DrawEdge(paint, tray);
    }

    private static void DrawEdge(Painter paint, Rect tray) => paint.Stroke(tray, Theme.Round, Theme.Border, Theme.Own.Darker(.15f));
}
