using System.Numerics;
using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;

namespace Draskel.Art;

/// <summary>A handful of coins that fly from a mission to the counter of the player's gold.</summary>
public static class CoinFlight
{
    /// <summary>How long each coin flies.</summary>
    public const float FlightSeconds = .55f;
    private const int Coins = 7;
    private const float Step = .06f, Smallest = 32, Sag = 64;

    /// <summary><c>age</c>: seconds since the first coin left.</summary>
    public static void Draw(Painter paint, Vector2 from, Vector2 to, float age)
    {
        for (var i = Coins - 1; i >= 0; i--)
        {
            var progress = (age - i * Step) / FlightSeconds;
            if (progress is > 0 and < 1) DrawCoin(paint, from, to, i, progress);
        }
    }

    private static void DrawCoin(Painter paint, Vector2 from, Vector2 to, int coin, float progress)
    {
        // Draws a pale tail behind the coin, which shows in which direction it flies.
        for (var back = 3; back > 0; back--)
            paint.Disc(At(from, to, coin, progress - .03f * back), 14 - 3 * back, Theme.Gold.Lighter(.3f).Fade(.34f - .09f * back));

        // Largest halfway. The size grows in steps, because each size is drawn and kept as a picture of its own.
        var size = Smallest + 8 * MathF.Round(2 * MathF.Sin(MathF.PI * progress));
        paint.Picture("gold_coin", Rect.Around(At(from, to, coin, progress), size));
    }

    /// <summary>A coin's place at <c>progress</c>, from 0 to 1. The coin flies below the other counters, then up to the gold counter, ever faster.</summary>
    private static Vector2 At(Vector2 from, Vector2 to, int coin, float progress)
    {
        progress = (MathF.Max(0, progress) + Easing.InQuad(progress)) / 2;
        return Vector2.Lerp(from, to, progress) + new Vector2(0, (Sag + 12 * (coin % 3)) * MathF.Sin(MathF.PI * progress));
    }
}
