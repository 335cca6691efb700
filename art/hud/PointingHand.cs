using System.Numerics;
using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;

namespace Draskel.Art;

/// <summary>A gloved hand that taps on what to press next.</summary>
public static class PointingHand
{
    public const float Beat = 1.1f;
    private const float Size = 132, Lean = -.52f, Lift = 18, RingRadius = 46;

    /// <summary>The fingertip's offset from the middle of the hand.</summary>
    public static readonly Vector2 Fingertip = new(-44, -48);

    /// <summary><c>tip</c>: the place on which the hand taps.</summary>
    public static void Draw(Painter paint, Vector2 tip, float time)
    {
        var beat = time % Beat / Beat;
        var spread = Easing.OutCubic(1.6f * beat);
        paint.Ring(tip, RingRadius * (.35f + .65f * spread), 6 * (1 - spread) + 1, Theme.Text.Fade(.9f * (1 - spread)));

        var lifted = Lift * MathF.Sin(MathF.PI * beat);
        var centre = tip - Fingertip + new Vector2(.55f, .83f) * lifted;
        paint.Blur(Rect.Around(centre + new Vector2(6, 14 + .4f * lifted), 60), 30, 18, Theme.Shade.Fade(.55f));
        using var leaning = paint.Turned(centre, Lean);
        paint.Picture("pointing_hand", Rect.Around(centre, Size));
    }
}
