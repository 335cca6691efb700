namespace Draskel.Simulation;

/// <summary>Marks pots of gold.</summary>
[Component]
public partial struct Pot;

[Command(32, Sender.Alone)]
public partial class SpawnPotGroupCommand
{
    public AssetRefMapAsset Map;
    public FixedVector3 Position;
    public int Amount;
}

/// <summary>Places all groups of pots of a raid at once: <c>Amounts[i]</c> pots around <c>Positions[i]</c>.</summary>
[Command(33, Sender.Alone)]
public partial class SpawnPotGroupsCommand
{
    public AssetRefMapAsset Map;
    public FixedVector3[] Positions = [];
    public int[] Amounts = [];
}
