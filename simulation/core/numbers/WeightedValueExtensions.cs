namespace Draskel.Simulation;

public static class WeightedValueExtensions
{
    /// One value by weight; the last one when all weigh nothing. There must be at least one.
    public static T? WeightedRandom<T>(this IReadOnlyList<FPWeightedValue<T>> values, Frame frame)
    {
        var total = 0;
        for (var i = 0; i < values.Count; i++) total += values[i].Weight;

        var (drawn, sum) = (frame.RNG.Next(0, total), 0);
        for (var i = 0; i < values.Count; i++)
        {
            sum += values[i].Weight;
            if (sum > drawn) return values[i].Value;
        }

        return values[^1].Value;
    }

    /// An item of the raid's loot table, by weight. False while the table is empty.
    public static bool TryDrawLoot(this Frame frame, out InventoryItem item)
    {
        item = default;
        var entries = frame.Heap.List(frame.Global.lootTable.Entries);
        if (entries.Count == 0) return false;

        var total = 0;
        foreach (ref var entry in entries) total += entry.Weight.ToInt();

        var (drawn, sum) = (frame.RNG.Next(0, total), 0);
        foreach (ref var entry in entries)
        {
            item = entry.Item;
            sum += entry.Weight.ToInt();
            if (sum > drawn) break;
        }

        return true;
    }
}
