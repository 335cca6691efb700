namespace Draskel.Simulation;

/// <summary>Kinds of items, each drawn as often as its weight says.</summary>
public sealed class LootTableConfig
{
    public FPWeightedValue<AssetRefItemConfig>[] LootTable { get; init; } = [];

    /// <summary>Draws an item by weight. The result is empty if the table is.</summary>
    public AssetRefItemConfig GetRandomItem(Frame frame) => LootTable.Length == 0 ? default : LootTable.WeightedRandom(frame);
}
