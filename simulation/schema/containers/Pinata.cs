namespace Draskel.Simulation;

/// Loses its items bit by bit while it is beaten.
[Component]
public partial struct Pinata
{
    public HeapList<HealthThresholdDrop> HealthThresholdDrops;
}

/// What falls out at one level of health.
[Record]
public partial struct HealthThresholdDrop
{
    [Allowed(0, 100)] public int HealthThreshold;
    [Allowed(0, 1000), Most(1000)] public int StackSize;   // of the stack that falls out, for each config
    public HeapList<AssetRefItemConfig> DropConfigs;
}
