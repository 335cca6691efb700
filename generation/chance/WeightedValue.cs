namespace Draskel.Generation;

/// One row of a table to draw from. The weights are compared with each other.
public struct WeightedValue<T>(T value, Fixed weight)
{
    public T Value = value;
    [Allowed(0, 1000000)] public Fixed Weight = weight;

    /// Its share of the table, for those who look at one. No draw reads it.
    public float Percent { get; internal set; }
}

public static class WeightedValueExtensions
{
    /// Something can be drawn, and nothing stands there twice.
    public static void CheckTable<T>(this CheckReport report, string field, IReadOnlyList<WeightedValue<T>> table)
    {
        if (table.Count == 0) report.Problem(field, "is empty. Name at least one.");
        else if (table.All(row => row.Weight == 0)) report.Problem(field, "has no weight but 0. Write one above it.");
        if (table.DistinctBy(row => row.Value).Count() < table.Count) report.Problem(field, "names something twice. Remove one of them.");
    }

    /// The place of one row, drawn by weight. -1 of an empty table.
    public static int WeightedIndex<T>(this IReadOnlyList<WeightedValue<T>> table, ClientRandom random) =>
        random.WeightedIndex(table.Count, place => table[place].Weight.Raw);

    /// For the simulation, which draws by whole numbers: in thousandths of a percent of the table.
    public static List<FPWeightedValue<T>> ToWhole<T>(this IReadOnlyList<WeightedValue<T>> table)
    {
        var total = Math.Max(1, table.Sum(static row => row.Weight.Raw));
        return [.. table.Select(row => new FPWeightedValue<T> { Value = row.Value, Weight = (int)(row.Weight.Raw * 100_000 / total) })];
    }

    /// To two decimals. Where all weights are zero, none is a number.
    public static void ComputePercent<T>(this WeightedValue<T>[] entries)
    {
        var total = entries.Sum(entry => (float)entry.Weight.Raw);
        foreach (ref var entry in entries.AsSpan()) entry.Percent = (float)Math.Round(entry.Weight.Raw / total * 100, 2);
    }

    /// One row by weight. None of a table that is missing or empty.
    public static WeightedValue<T>? WeightedRandom<T>(this IReadOnlyList<WeightedValue<T>>? table, ClientRandom random) =>
        table is { Count: > 0 } ? table[table.WeightedIndex(random)] : null;

    /// The table must have at least one.
    public static T WeightedRandomValue<T>(this IReadOnlyList<WeightedValue<T>>? table, ClientRandom random) =>
        table.WeightedRandom(random) is { } row
            ? row.Value
            : throw new ArgumentException($"WeightedValue collection is {(table == null ? "NULL" : "empty")}");

    /// Several values by weight. Without doubles it ends when there are no others left.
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
