namespace Draskel.Generation;

/// One row of a table to draw from. The weights are compared with each other.
public struct WeightedValue<T>(T value, Fixed weight)
{
    public T Value = value;
    public Fixed Weight = weight;
}

public static class WeightedValueExtensions
{
    /// The place of one row, drawn by weight. -1 of an empty table.
    public static int WeightedIndex<T>(this IReadOnlyList<WeightedValue<T>> table, ClientRandom random) =>
        random.WeightedIndex(table.Count, place => table[place].Weight.Raw);

    /// One value by weight. The table must have at least one.
    public static T WeightedRandom<T>(this IReadOnlyList<WeightedValue<T>> table, ClientRandom random) => table[table.WeightedIndex(random)].Value;

    /// Several values by weight. Without doubles it ends when there are no others left.
    public static T[] WeightedRandom<T>(this IReadOnlyList<WeightedValue<T>> table, int total, bool allowDuplicate, ClientRandom random)
    {
        var drawn = new List<T>();
        var left = table.ToList();
        while (drawn.Count < total && left.Count > 0)
        {
            var value = left.WeightedRandom(random);
            drawn.Add(value);
            if (!allowDuplicate) left.RemoveAll(row => EqualityComparer<T>.Default.Equals(row.Value, value));
        }

        return [.. drawn];
    }

    /// A place by weight: a draw that falls on the border between two belongs to the first. -1 without any place.
    public static int WeightedIndex(this ClientRandom random, int count, Func<int, double> weightOf)
    {
        var total = 0d;
        for (var i = 0; i < count; i++) total += weightOf(i);

        var (drawn, sum) = (random.Next() * total, 0d);
        for (var i = 0; i < count; i++)
        {
            sum += weightOf(i);
            if (drawn <= sum) return i;
        }

        return count - 1;
    }
}
