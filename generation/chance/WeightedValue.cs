namespace Draskel.Generation;

/// <summary>One row of a table for random draws. Its chance is its weight, divided by the sum of all weights.</summary>
public struct WeightedValue<T>(T value, Fixed weight)
{
    public T Value = value;
    [Allowed(0, 1000000)] public Fixed Weight = weight;

    /// <summary>The row's weight in percent of all weights, once <c>ComputePercent</c> was called. No draw reads it.</summary>
    public float Percent { get; internal set; }
}

public static class WeightedValueExtensions
{
    /// <summary>Reports a mistake if nothing can be drawn from the table, or if it names a value twice.</summary>
    public static void CheckTable<T>(this CheckReport report, string field, IReadOnlyList<WeightedValue<T>> table)
    {
        if (table.Count == 0) report.Problem(field, "is empty. Name at least one.");
        else if (table.All(row => row.Weight == 0)) report.Problem(field, "has no weight but 0. Write one above it.");
        if (table.DistinctBy(row => row.Value).Count() < table.Count) report.Problem(field, "names something twice. Remove one of them.");
    }

    /// <summary>Draws the index of a row by weight. -1: the table is empty.</summary>
    public static int WeightedIndex<T>(this IReadOnlyList<WeightedValue<T>> table, ClientRandom random) =>
        random.WeightedIndex(table.Count, place => table[place].Weight.Raw);

    /// <summary>The table with whole numbers as weights, which the simulation needs. Their sum is about 100,000.</summary>
    public static List<FPWeightedValue<T>> ToWhole<T>(this IReadOnlyList<WeightedValue<T>> table)
    {
        var total = Math.Max(1, table.Sum(static row => row.Weight.Raw));
        return [.. table.Select(row => new FPWeightedValue<T> { Value = row.Value, Weight = (int)(row.Weight.Raw * 100_000 / total) })];
    }

    /// <summary>Sets each row's <c>Percent</c>, to two decimals. If all weights are 0, it is NaN.</summary>
    public static void ComputePercent<T>(this WeightedValue<T>[] entries)
    {
        var total = entries.Sum(entry => (float)entry.Weight.Raw);
        foreach (ref var entry in entries.AsSpan()) entry.Percent = (float)Math.Round(entry.Weight.Raw / total * 100, 2);
    }

    /// <summary>Draws a row by weight. Null: the table is null or empty.</summary>
    public static WeightedValue<T>? WeightedRandom<T>(this IReadOnlyList<WeightedValue<T>>? table, ClientRandom random) =>
        table is { Count: > 0 } ? table[table.WeightedIndex(random)] : null;

    /// <summary>Draws a value by weight. The table must have at least one row.</summary>
    public static T WeightedRandomValue<T>(this IReadOnlyList<WeightedValue<T>>? table, ClientRandom random) =>
        table.WeightedRandom(random) is { } row
            ? row.Value
            : throw new ArgumentException($"WeightedValue collection is {(table == null ? "NULL" : "empty")}");

    /// <summary>Draws <c>total</c> values by weight, or fewer if duplicates aren't allowed and no other value is left.</summary>
    public static T[] WeightedRandom<T>(this IReadOnlyList<WeightedValue<T>> table, int total, bool allowDuplicate, ClientRandom random)
    {
        var drawn = new List<T>();
        var left = table.ToList();
        while (drawn.Count < total && left.Count > 0)
        {
            var value = left.WeightedRandomValue(random);
            drawn.Add(value);
            if (!allowDuplicate) left.RemoveAll(row => EqualityComparer<T>.Default.Equals(row.Value, value));
        }

        return [.. drawn];
    }

    /// <summary>Draws an index below <c>count</c> by weight. -1: <c>count</c> is 0. If the drawn number lies exactly between two indices, the first one is
    /// taken.</summary>
    public static int WeightedIndex(this ClientRandom random, int count, Func<int, double> weightOf)
    {
        var total = 0d;
        for (var i = 0; i < count; i++) total += weightOf(i);

        var drawn = random.Next() * total;
        var sum = 0d;
        for (var i = 0; i < count; i++)
        {
            sum += weightOf(i);
            if (drawn <= sum) return i;
        }

        return count - 1;
    }
}
