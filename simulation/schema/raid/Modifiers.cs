namespace Draskel.Simulation;

// What makes one raid different from the next. The leader's client switches it on.

/// Players don't hurt each other.
[Command(47, Sender.Leader)]
public partial class SetFriendlyCommand
{
    public bool IsFriendly;
}

/// Everybody runs faster.
[Command(49, Sender.Leader)]
public partial class SetSprintBonusCommand
{
    public Fixed SprintBonus;
}
