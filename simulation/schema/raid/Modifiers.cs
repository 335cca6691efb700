namespace Draskel.Simulation;

// The two commands of this file are for testers. In real raids, a `RaidModifier` has the same effects without any command.

/// <summary>Starts or ends a cease-fire, in which players can't hurt each other.</summary>
[Command(47, Sender.Alone)]
public partial class SetFriendlyCommand
{
    public bool IsFriendly;
}

/// <summary>Makes the players' characters faster. Bots and enemies keep their speed.</summary>
[Command(49, Sender.Alone)]
public partial class SetSprintBonusCommand
{
    public Fixed SprintBonus;
}
