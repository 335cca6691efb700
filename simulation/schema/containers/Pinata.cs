namespace Draskel.Simulation;

/// <summary>Lets an entity drop its items bit by bit as it loses health.</summary>
[Component]
public partial struct Pinata
{
    public HeapList<HealthThresholdDrop> HealthThresholdDrops;
}

/// <summary>What falls out at one level of health.</summary>
[Record]
public partial struct HealthThresholdDrop
{
    [Allowed(0, 100)] public int HealthThreshold;
    [Allowed(0, 1000), Most(1000)] public int StackSize;   // how many items of each config fall out
    public HeapList<AssetRefItemConfig> DropConfigs;
}
