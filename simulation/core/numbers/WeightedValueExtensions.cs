namespace Draskel.Simulation;

public static class WeightedValueExtensions
{
    /// <summary>Draws a value by weight. If all weights are 0, it is the last one. The list must not be empty.</summary>
    public static T? WeightedRandom<T>(this IReadOnlyList<FPWeightedValue<T>> values, Frame frame)
    {
        var total = 0;
        for (var i = 0; i < values.Count; i++) total += values[i].Weight;

        var drawn = frame.RNG.Next(0, total);
        var sum = 0;
        for (var i = 0; i < values.Count; i++)
        {
            sum += values[i].Weight;
            if (sum > drawn) return values[i].Value;
        }

        return values[^1].Value;
    }

    /// <summary>Draws an item of the raid's loot table by weight. False: the table is empty.</summary>
    public static bool TryDrawLoot(this Frame frame, out InventoryItem item, Rarity atLeast = Rarity.Common)
    {
        item = default;
        var total = 0;
        foreach (ref var entry in frame.Heap.List(frame.Global.LootTable.Entries))
        {
            if (IsWanted(entry)) total += entry.Weight.ToInt();
        }

        // Some maps have no item that is rare enough. Then any item is drawn.
        if (total == 0) return atLeast > Rarity.Common && frame.TryDrawLoot(out item);

        var drawn = frame.RNG.Next(0, total);
        var sum = 0;
        foreach (ref var entry in frame.Heap.List(frame.Global.LootTable.Entries))
        {
            if (!IsWanted(entry)) continue;
            item = entry.Item;
            sum += entry.Weight.ToInt();
            if (sum > drawn) break;
        }

        return true;

        bool IsWanted(in LootTableEntry entry) => atLeast == Rarity.Common || entry.Item.Config.Find(frame)?.Rarity >= atLeast;
    }
}
