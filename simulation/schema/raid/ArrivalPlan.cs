namespace Draskel.Simulation;

/// <summary>When the next enemies and supplies come. All times are values of <c>TimeSpentInRaid</c>; 0: not drawn yet.</summary>
[Record]
public partial struct ArrivalPlan
{
    public HeapList<Fixed> Waves;             // when each wave comes next, in the order of `RaidArrivals.Waves`
    [Most(Noise.Most)] public HeapList<Noise> Noises;   // for which groups of enemies are still to come
    public HeapList<InventoryItem> Supplies;  // what falls from the sky, the next one last
    public int Summons;                       // how many groups enemies have summoned
    public Fixed Ambush;
    public Fixed Drop;
    public Fixed Packs;
}

[Record]
public partial struct Noise
{
    /// <summary>How many noises can be stored at a time. Raids have far fewer.</summary>
    public const int Most = 100;

    public Fixed Time;
    public FixedVector3 Place;
}
