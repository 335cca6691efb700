namespace Draskel.Simulation;

/// Kinds of items, each drawn as often as its weight says.
public sealed class LootTableConfig
{
    public FPWeightedValue<AssetRefItemConfig>[] lootTable { get; init; } = [];

    /// Empty if the table is.
    public AssetRefItemConfig GetRandomItem(Frame frame) => lootTable.Length == 0 ? default : lootTable.WeightedRandom(frame);
}
