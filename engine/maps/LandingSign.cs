using System.Numerics;
using Draskel.Engine.Shapes;

namespace Draskel.Engine.Maps;

/// <summary>The sign on a landing zone of the helicopter: an H in a ring of dashes. It is worn paint on the ground, and a light over it comes on when the
/// landing zone opens.</summary>
public static class LandingSign
{
    /// <summary><c>Length</c> lies along x and <c>Width</c> along z, until both are turned. <c>Turn</c>: in radians, from x to z.</summary>
    public readonly record struct LandingSignStroke(Vector3 Middle, float Length, float Width, float Turn);

    public const float Radius = 2.6f;

    private const int Dashes = 16;

    public static readonly LandingSignStroke[] Letter =
        [new(default, 1.2f, .32f, 0), .. ShapeBuilder.Sides.Select(static side => new LandingSignStroke(new(side * .68f, 0, 0), .36f, 1.9f, 0))];

    public static readonly LandingSignStroke[] Ring = [.. Enumerable.Range(0, Dashes).Select(static i => Dash(i * MathF.Tau / Dashes))];

    private static LandingSignStroke Dash(float angle)
    {
        var (sin, cos) = MathF.SinCos(angle);
        return new(new Vector3(cos, 0, sin) * Radius, .66f, .26f, angle + MathF.PI / 2);
    }
}
