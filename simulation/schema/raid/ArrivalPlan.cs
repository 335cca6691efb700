namespace Draskel.Simulation;

/// When who and what comes next. Times count as `TimeSpentInRaid` does; 0: not drawn yet.
[Record]
public partial struct ArrivalPlan
{
    public HeapList<Fixed> Waves;             // by their places in the mode's list
    [Most(Noise.Most)] public HeapList<Noise> Noises;   // that groups still come for
    public HeapList<InventoryItem> Supplies;  // what falls from the sky, the next one last
    public int Summons;                       // groups that enemies have called to their side
    public Fixed Ambush;
    public Fixed Drop;
    public Fixed Packs;
}

[Record]
public partial struct Noise
{
    /// At a time. Far fewer are ever made.
    public const int Most = 100;

    public Fixed Time;
    public FixedVector3 Place;
}
