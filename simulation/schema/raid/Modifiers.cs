namespace Draskel.Simulation;

// A raid's modifier does both by itself. The commands are for testers.

/// <summary>Players don't hurt each other.</summary>
[Command(47, Sender.Alone)]
public partial class SetFriendlyCommand
{
    public bool IsFriendly;
}

/// <summary>Everybody runs faster.</summary>
[Command(49, Sender.Alone)]
public partial class SetSprintBonusCommand
{
    public Fixed SprintBonus;
}
