using System.Numerics;

namespace Draskel.Generation;

/// Random numbers outside of the simulation. A running raid has its own (`Frame.RNG`), which all peers draw alike.
public sealed class ClientRandom(int? seed = null)
{
    private readonly Random _random = seed is { } number ? new Random(number) : new Random();

    /// `max` is exclusive. An empty range gives `min`.
    public int Next(int min, int max) => max <= min ? min : _random.Next(min, max);

    /// `min` and `max` are both inclusive.
    public float Next(float min, float max) => min + ((max - min) * (_random.Next(1 << 24) / (float)((1 << 24) - 1)));

    public float Next() => Next(0f, 1f);

    /// A random point inside the unit circle, all equally likely. Found by trying: the last bit of a sine isn't the same on every system.
    public Vector2 InCircle()
    {
        while (true)
        {
            var point = new Vector2(Next(-1f, 1f), Next(-1f, 1f));
            if (point.LengthSquared() <= 1) return point;
        }
    }

    /// A random direction, of length 1.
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
