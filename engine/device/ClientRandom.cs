using System.Numerics;

namespace Draskel.Engine;

/// <summary>Random numbers for what only this player sees, such as effects. The rules of a raid use <c>RandomStream</c> instead, which gives the same numbers
/// on all machines.</summary>
public static class ClientRandom
{
    private static Random _random = new();

    public static void Seed(int seed) => _random = new(seed);

    /// <summary><c>to</c> is exclusive. An empty range gives <c>from</c>.</summary>
    public static int Next(int from, int to) => to <= from ? from : _random.Next(from, to);

    /// <summary>A random number between <c>from</c> and <c>to</c>.</summary>
    public static float Next(float from, float to) => from + (to - from) * _random.NextSingle();

    public static Vector2 InCircle()
    {
        var (sin, cos) = MathF.SinCos(Next(0, MathF.Tau));
        return new Vector2(cos, sin) * MathF.Sqrt(_random.NextSingle());
    }
}
