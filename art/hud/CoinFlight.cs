using System.Numerics;
using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;

namespace Draskel.Art.Widgets;

/// A handful of coins on their way from what was done to the counter that it fills.
public static class CoinFlight
{
    /// How long each of them flies.
    public const float Way = .55f;
    const int Coins = 7;
    const float Step = .06f, Smallest = 32, Sag = 64;

    /// Age: seconds since the first one left.
    public static void Draw(Painter paint, Vector2 from, Vector2 to, float age)
    {
        for (var i = Coins - 1; i >= 0; i--)
        {
            var way = (age - i * Step) / Way;
            if (way is > 0 and < 1) DrawCoin(paint, from, to, i, way);
        }
    }

    static void DrawCoin(Painter paint, Vector2 from, Vector2 to, int coin, float way)
    {
        // A pale tail says where it is going.
        for (var back = 3; back > 0; back--)
            paint.Disc(At(from, to, coin, way - .03f * back), 14 - 3 * back, Theme.Gold.Lighter(.3f).Fade(.34f - .09f * back));

        // Nearest half-way, in steps: each size is a picture of its own.
        var size = Smallest + 8 * MathF.Round(2 * MathF.Sin(MathF.PI * way));
        paint.Picture("gold_coin", Rect.Around(At(from, to, coin, way), size));
    }

    /// Below the other counters, then up into its own; faster and faster.
    static Vector2 At(Vector2 from, Vector2 to, int coin, float way)
    {
        way = (MathF.Max(0, way) + Easing.InQuad(way)) / 2;
        return Vector2.Lerp(from, to, way) + new Vector2(0, (Sag + 12 * (coin % 3)) * MathF.Sin(MathF.PI * way));
    }
}
