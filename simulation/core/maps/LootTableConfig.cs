namespace Draskel.Simulation;

/// <summary>Kinds of items, each drawn as often as its weight says.</summary>
public sealed class LootTableConfig
{
    public FPWeightedValue<AssetRefItemConfig>[] lootTable { get; init; } = [];

    /// <summary>Draws an item by weight. The result is empty if the table is.</summary>
    public AssetRefItemConfig GetRandomItem(Frame frame) => lootTable.Length == 0 ? default : lootTable.WeightedRandom(frame);
}
