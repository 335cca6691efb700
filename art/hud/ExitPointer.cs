using System.Numerics;
using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;

namespace Draskel.Art;

/// <summary>A round compass that points to the exit of the raid.</summary>
public static class ExitPointer
{
    private const float Radius = 44;

    /// <summary><c>direction</c>: clockwise from north, in radians.</summary>
    public static void Draw(Painter paint, Vector2 centre, float direction, int metres)
    {
        using (paint.Turned(centre, direction))
        {
            paint.Blur(Rect.Around(centre - new Vector2(0, Radius), 24), 12, 12, Theme.Own.Fade(.7f));
            paint.Pointer(centre - new Vector2(0, Radius - 8), 34, Theme.Own);
        }
        paint.Glass(Rect.Around(centre, 2 * Radius), Radius);
        paint.Ring(centre, Radius, Theme.Border, Theme.Own.Fade(.8f));
        DrawTicks(paint, centre);

        paint.Icon(Icon.Helicopter, Theme.MediumIcon, centre, Theme.Text);

        // The distance stands far enough below the compass that the pointer doesn't cover it when the exit is in the south.
        var distance = Rect.Around(centre + new Vector2(0, Radius + 26), 84, 30);
        paint.Fill(distance, Theme.Tight, Theme.Ink.Fade(.9f));
        paint.Text(Theme.Caption, $"{metres}m", distance.Centre, Theme.Own.Lighter(.2f), Align.Centre);
    }

    private static void DrawTicks(Painter paint, Vector2 centre)
    {
        const int ticks = 12;
        for (var i = 0; i < ticks; i++)
        {
            var isMain = i % 3 == 0;
            using var turned = paint.Turned(centre, i * MathF.Tau / ticks);
            var tick = Rect.Around(centre - new Vector2(0, Radius - 9), 2, isMain ? 8 : 4);
            paint.Fill(tick, 1, Theme.White.Fade(isMain ? .7f : .3f));
        }
    }
}
