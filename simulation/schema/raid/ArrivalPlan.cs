namespace Draskel.Simulation;

/// When who and what comes next. Times count as `TimeSpentInRaid` does; 0: not drawn yet.
[Record]
public partial struct ArrivalPlan
{
    public HeapList<Fixed> Waves;             // by their places in the mode's list
    public HeapList<Noise> Noises;            // that groups still come for
    public HeapList<InventoryItem> Supplies;  // what falls from the sky, the next one last
    private readonly int _gap;
    public Fixed Ambush;
    public Fixed Drop;
    public Fixed Packs;
}

[Record]
public partial struct Noise
{
    public Fixed Time;
    public FixedVector3 Place;
}
