using System.Numerics;

namespace Draskel.Generation;

/// <summary>Random numbers outside of the simulation. A running raid uses <c>Frame.RNG</c>, which gives the same numbers on every player's computer.</summary>
public sealed class ClientRandom(int? seed = null)
{
    private readonly Random _random = seed is { } number ? new Random(number) : new Random();

    /// <summary><c>max</c> is exclusive. An empty range gives <c>min</c>.</summary>
    public int Next(int min, int max) => max <= min ? min : _random.Next(min, max);

    /// <summary><c>min</c> and <c>max</c> are both inclusive.</summary>
    public float Next(float min, float max) => min + ((max - min) * (_random.Next(1 << 24) / (float)((1 << 24) - 1)));

    public float Next() => Next(0f, 1f);

    /// <summary>A random point inside the unit circle. All points are equally likely. The method tries points until one is inside, because it must do without a
    /// sine: the last bit of a sine isn't the same on every system.</summary>
    public Vector2 InCircle()
    {
        while (true)
        {
            var point = new Vector2(Next(-1f, 1f), Next(-1f, 1f));
            if (point.LengthSquared() <= 1) return point;
        }
    }

    /// <summary>A random direction, of length 1. Very seldom, the length is 0.</summary>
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
