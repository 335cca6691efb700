using System.Numerics;

namespace Draskel.Generation;

/// Chance outside of the raid. It never touches the raid's own, which all peers draw alike.
public sealed class ClientRandom(int? seed = null)
{
    private readonly Random _random = seed is { } number ? new Random(number) : new Random();

    /// From `min` to `max` - 1; `min` where nothing lies between.
    public int Next(int min, int max) => max <= min ? min : _random.Next(min, max);

    /// Both ends are possible.
    public float Next(float min, float max) => min + ((max - min) * (_random.Next(1 << 24) / (float)((1 << 24) - 1)));

    public float Next() => Next(0f, 1f);

    /// A point of the unit circle, evenly chosen.
    public Vector2 InCircle()
    {
        var (sin, cos) = MathF.SinCos(Next(0, MathF.Tau));
        return new Vector2(cos, sin) * MathF.Sqrt(Next());
    }

    /// A point on the unit circle.
    public Vector2 Direction()
    {
        var point = InCircle();
        return point.Length() <= 0.00001f ? Vector2.Zero : Vector2.Normalize(point);
    }

    public T Pick<T>(IReadOnlyList<T> values) => values[Next(0, values.Count)];

    public T[] Shuffled<T>(IEnumerable<T> values)
    {
        T[] shuffled = [.. values];
        _random.Shuffle(shuffled);
        return shuffled;
    }
}
