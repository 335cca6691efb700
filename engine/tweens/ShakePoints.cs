using System.Numerics;

namespace Draskel.Engine;

/// <summary>The points at which a punched or shaken thing turns back, relative to its start. The last one is zero, so that the thing ends exactly where it
/// began.</summary>
internal static class ShakePoints
{
    public static int Count(int vibrato, float seconds) => Math.Max(2, (int)(vibrato * seconds));

    public static Vector3[] Punch(Vector3 punch, int count, float elasticity)
    {
        var points = new Vector3[count];
        for (var i = 0; i < count - 1; i++) points[i] = punch * (Left(i, count) * (i % 2 == 0 ? 1 : -elasticity));
        return points;
    }

    public static Vector3[] Shake(Vector3 strength, int count, float randomness, bool fadeOut)
    {
        var points = new Vector3[count];
        var angle = ClientRandom.Next(0, MathF.Tau);
        for (var i = 0; i < count - 1; i++)
        {
            var (sin, cos) = MathF.SinCos(angle);
            points[i] = strength * new Vector3(cos, sin, cos) * (fadeOut ? Left(i, count) : 1);
            angle += MathF.PI + float.DegreesToRadians(ClientRandom.Next(-randomness, randomness));
        }
        return points;
    }

    /// <summary>Where the swinging thing is after this share of the way. It is slow at the turning points.</summary>
    public static Vector3 At(Vector3[] points, float way)
    {
        var place = Math.Clamp(way, 0, 1) * points.Length;
        var next = Math.Min((int)place, points.Length - 1);
        var from = next == 0 ? Vector3.Zero : points[next - 1];
        return Vector3.Lerp(from, points[next], Ease.InOutSine.At(place - next));
    }

    private static float Left(int swing, int count) => 1 - (float)swing / (count - 1);
}
