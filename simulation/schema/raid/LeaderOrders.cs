namespace Draskel.Simulation;

/// What the leader's client has brought in so far, and when it may go on. Times count as `TimeSpentInRaid` does.
[Record]
public partial struct LeaderOrders
{
    public int GroupsDue;              // of enemies, for noises and supplies
    public int TeamsVisited;           // a bit for each team in this round of packs
    public Bool32 HasBoss;
    public HeapList<Fixed> NextWaves;  // by their places among the mode's
    public Fixed NextAmbush;
    public Fixed NextDrop;
    public Fixed NextPacks;
    public FixedVector3 LastDrop;
}
