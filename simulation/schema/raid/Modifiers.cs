namespace Draskel.Simulation;

// A raid's modifier does both by itself. The commands are for testers.

/// Players don't hurt each other.
[Command(47, Sender.Alone)]
public partial class SetFriendlyCommand
{
    public bool IsFriendly;
}

/// Everybody runs faster.
[Command(49, Sender.Alone)]
public partial class SetSprintBonusCommand
{
    public Fixed SprintBonus;
}
