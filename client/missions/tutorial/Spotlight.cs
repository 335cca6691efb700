using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>Draws a ring around a button that is pointed out, and a hand that taps on it.</summary>
public static class Spotlight
{
    private const float Beat = PointingHand.Beat;

    public static UiRect Ring(At target) => new("Ring", target) { HudParts.Drawing(PaintRing) };

    /// <summary>A hand in front of a button. <c>tip</c>: where it taps, from the button's middle, y up.</summary>
    public static UiRect Hand(At target, Vector2 tip) => new("Hand", target)
    {
        new PointingMark(),
        HudParts.Drawing((paint, area) => PointingHand.Draw(paint, area.Centre + new Vector2(tip.X, -tip.Y), Clock.Time)),
    };

    private static void PaintRing(Painter paint, Rect area)
    {
        var wave = Clock.Time % Beat / Beat;
        paint.Blur(area, Theme.Round, 48, Theme.Accent.Fade(.6f));
        paint.Stroke(area.Inset(-8 - 24 * Easing.OutCubic(wave)), Theme.Round + 8, Theme.Ring, Theme.Text.Fade(.8f * (1 - wave)));
        PaintedButton.FocusRing(paint, area, Theme.Round, 1);
    }
}

/// <summary>Marks the node of a hand that points at something.</summary>
public sealed class PointingMark : Component;
