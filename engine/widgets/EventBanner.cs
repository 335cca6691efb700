using System.Numerics;
using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;

namespace Draskel.Engine.Widgets;

/// <summary>A leaning ribbon across the upper part of the screen, which tells the player that something big has changed in the raid.</summary>
public static class EventBanner
{
    public const float Width = 700, Height = 88, Lean = 26;

    public static readonly ShowHideTiming Life = new(MotionTimes.CallOut, MotionTimes.Reading);

    public static void Draw(Painter paint, Vector2 centre, int icon, TemporaryText text, ButtonStyle style, float age)
    {
        if (Life.IsOver(age)) return;

        float open = Life.Coming(age), gone = Life.Going(age);
        using var left = paint.Moved(0, -24 * gone);
        using var faded = paint.Faded(1 - gone);
        // The ribbon unfolds from the middle. Its words wait until there is room for them.
        using (paint.Scaled(centre, open, 1)) DrawRibbon(paint, Rect.Around(centre, Width, Height), style);

        var shown = Easing.Share(age, .4f * MotionTimes.CallOut, .5f * MotionTimes.CallOut);
        using var written = paint.Faded(shown);
        using var settled = paint.Scaled(centre, 1 + .3f * (1 - Easing.OutCubic(shown)));
        var width = paint.Width(Theme.Display, text.Text) + 84;
        paint.Icon(icon, Theme.LargeIcon, centre + new Vector2(30 - width / 2, 0), style.Text);
        paint.Text(Theme.Display, text, centre + new Vector2(84 - width / 2, 0), style.Text);
    }

    private static void DrawRibbon(Painter paint, Rect area, ButtonStyle style)
    {
        // White words need a deeper ground.
        var light = style.Text.Luminance() > .5f ? .06f : .22f;
        paint.Blur(area.Moved(0, 8), Theme.Round, 24, Theme.Shade.Fade(.4f), Lean);
        paint.Fill(area, Theme.Round, new Ramp(style.Fill.Lighter(light), style.Fill), Lean);
        paint.LitEdge(area.Inset(4), Theme.Round - 3, .5f, .05f, lean: Lean - 2);
    }
}
