/*
 * Copies, splits, searches and averages collections, draws random elements and numbers, and rounds
 * numbers to steps. Where a method takes an optional Random, it uses that one if given, so a
 * seeded Random repeats its results, and otherwise draws from Chance. Shuffle is the base for
 * drawing without repeats: the sized Random cuts a piece from its result, and ShufflePool queues
 * it and refills when the queue runs out.
 */
using Chance = Draskel.Engine.ClientRandom;

namespace Draskel.Client;

/// <summary>Additions to lists and sequences. Random choices differ from computer to computer: use them only for what this player sees.</summary>
public static partial class ExtenderEnumerable
{
    private static readonly float[] Steps = [25, 50, 100, 1000, 5000];

    public static bool Empty<T>(this IEnumerable<T> source) => !source.Any();
    public static List<T> Copy<T>(this List<T> list) => [.. list];

    public static void AddDictionary<TKey, TValue>(this Dictionary<TKey, TValue> dict, IEnumerable<KeyValuePair<TKey, TValue>> other)
        where TKey : notnull
    {
        // Add throws on a key that dict already has; the pairs added before it stay.
        foreach (var (key, value) in other) dict.Add(key, value);
    }

    public static SerializedDictionary<TKey, TValue> ToSerializedDictionary<TKey, TValue>(this Dictionary<TKey, TValue> dict)
        where TKey : notnull => new() { List = [.. dict] };

    public static List<int> FindAllIndex<T>(this IReadOnlyList<T> list, Predicate<T> match) =>
        [.. Enumerable.Range(0, list.Count).Where(place => match(list[place]))];

    public static void ForEach<T>(this IEnumerable<T> source, Action<T> action)
    {
        foreach (var each in source) action(each);
    }

    /// <summary>
    /// The last part may be shorter: 7 elements in parts of 3 give 3, 3 and 1.
    /// </summary>
    public static T[][] Split<T>(this IEnumerable<T> source, int maximumSizePerList) => [.. source.Chunk(maximumSizePerList)];

    /// <summary>Rotates the elements to the left by <c>shift</c> places.</summary>
    public static T[] Shift<T>(this T[] array, int shift) => [.. array.Select((_, place) => array[(place + shift) % array.Length])];

    /// <summary>Null: the sequence is empty.</summary>
    public static T? Random<T>(this IEnumerable<T> sequence)
    {
        // Copied first, so that the sequence runs only once for both counting and picking. For an
        // empty sequence of a value type the result is that type's default, such as 0.
        T[] all = [.. sequence];
        return all.Length == 0 ? default : all[Chance.Next(0, all.Length)];
    }

    public static T Random<T>(this IReadOnlyList<T> list, Random random) => list[random.Next(list.Count)];

    /// <summary>Null: the array has fewer than <c>size</c> elements.</summary>
    public static T[]? Random<T>(this T[] array, int size, bool allowDuplicate)
    {
        // Applies with duplicates too: 5 out of 3 elements gives null even if repeats are allowed.
        if (array.Length < size) return null;
        return allowDuplicate ? [.. Enumerable.Range(0, size).Select(_ => array.Random()!)] : array.Shuffle()[..size];
    }

    public static T RandomEnum<T>() where T : struct, Enum => Enum.GetValues<T>().Random();

    /// <summary>A copy in random order.</summary>
    public static T[] Shuffle<T>(this IEnumerable<T> list, Random? random = null)
    {
        T[] all = [.. list];
        for (var i = 0; i < all.Length - 1; i++)
        {
            // Draws from i onwards, i included, so places already filled stay put and an element
            // may keep its place. The last element has nothing left to swap with, so the loop
            // stops before it.
            var other = random?.Next(i, all.Length) ?? Chance.Next(i, all.Length);
            (all[i], all[other]) = (all[other], all[i]);
        }
        return all;
    }

    public static float RandomRangeInclusive(this Vector2 range, Random? random = null) =>
        random == null ? Chance.Next(range.X, range.Y) : range.X + (range.Y - range.X) * (float)random.NextDouble();

    /// <summary>
    /// The upper bound of Next is exclusive, hence the + 1: 1 to 6 calls Next(1, 7). So to must be
    /// below int.MaxValue.
    /// </summary>
    public static int RandomRangeInclusive(int from, int to, Random? random = null) =>
        random?.Next(from, to + 1) ?? Chance.Next(from, to + 1);

    public static int RandomSign() => Chance.Next(0f, 1f) < .5f ? 1 : -1;

    /// <summary>A random value of the curve. Segments with more area below them are chosen more often.</summary>
    public static float RandomWeightedOnCurve(this Curve curve)
    {
        var keys = curve.Keys;
        // A point on the segments' areas laid end to end. With areas 1 and 3, a draw of 2.5 passes
        // the first segment and lands 1.5 into the second.
        var left = Chance.Next(0, Areas(keys).Sum());
        for (var i = 0; i + 1 < keys.Count; i++)
        {
            var height = (keys[i].Value + keys[i + 1].Value) / 2;
            var area = height * (keys[i + 1].Time - keys[i].Time);
            if (left <= area) return float.Lerp(keys[i].Value, keys[i + 1].Value, Math.Clamp(left / height, 0, 1));
            left -= area;
        }
        // Reached if there is no segment, or if rounding leaves a remainder behind the last one.
        return curve.At(Chance.Next(keys[0].Time, curve.Length));

        // Has to compute the same area as the loop above, or the draw no longer fits the segments.
        static IEnumerable<float> Areas(IReadOnlyList<Curve.Key> keys) =>
            keys.Zip(keys.Skip(1), static (from, to) => (from.Value + to.Value) / 2 * (to.Time - from.Time));
    }

    /// <summary>
    /// An empty sequence gives NaN in each component, because float division by zero doesn't throw.
    /// </summary>
    public static Vector3 Average(this IEnumerable<Vector3> sequence)
    {
        var sum = Vector3.Zero;
        var count = 0;
        foreach (var each in sequence)
        {
            sum += each;
            count++;
        }
        return sum / count;
    }

    /// <summary>Rounded so that it looks like a price: the more digits, the coarser.</summary>
    public static int StepRounder(float number) => StepRounder(number, Steps);

    public static int StepRounder(float number, IReadOnlyList<float> steps)
    {
        var digits = $"{(int)number}".Length;
        if ((int)number <= 0) return 0;
        if (digits == 1) return (int)number;
        // Two digits take the first step, three the second, and longer numbers stay at the last:
        // 1234 has four digits, so its step is 100 and the result 1200.
        var step = steps[Math.Min(digits - 2, steps.Count - 1)];
        // At least one step, so that small numbers don't fall to 0: 12 becomes 25.
        return (int)(MathF.Round(Math.Max(1, number / step)) * step);
    }

    /// <summary>
    /// Converted before dividing to keep the fraction: 1 and 4 give .25. Throws if b is 0 or a
    /// number exceeds the range of decimal.
    /// </summary>
    public static decimal Divide(BigInteger a, BigInteger b) => (decimal)a / (decimal)b;

    /// <summary>Hands out everything once before anything comes again.</summary>
    public sealed class ShufflePool<T>(Func<IReadOnlyList<T>>? feedListGetter = null)
    {
        private readonly Queue<T> _pool = [];

        /// <summary>
        /// Needs the getter from the constructor, and calls it on each pick, even while the pool
        /// still has elements.
        /// </summary>
        public T Pick() => Pick(feedListGetter!());

        public T Pick(IReadOnlyList<T> feedList)
        {
            // feedList is read only on a refill, so changes to it show up after the current round.
            // An empty list leaves nothing to dequeue, and Dequeue throws.
            if (_pool.Count == 0)
                foreach (var each in feedList.Shuffle()) _pool.Enqueue(each);
            return _pool.Dequeue();
        }
    }
}
