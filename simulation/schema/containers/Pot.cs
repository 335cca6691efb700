namespace Draskel.Simulation;

/// Marks pots of gold.
[Component]
public partial struct Pot;

[Command(32, Sender.Alone)]
public partial class SpawnPotGroupCommand
{
    public AssetRefMapAsset Map;
    public FixedVector3 Position;
    public int Amount;
}

/// All groups of a raid at once: `Amounts[i]` pots around `Positions[i]`.
[Command(33, Sender.Alone)]
public partial class SpawnPotGroupsCommand
{
    public AssetRefMapAsset Map;
    public FixedVector3[] Positions = [];
    public int[] Amounts = [];
}
