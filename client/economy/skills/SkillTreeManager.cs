namespace Draskel.Client;

/// What the player has learnt. Until there are trees to climb, everybody has what an average opponent has.
public sealed class SkillTreeManager : Manager<SkillTreeManager>
{
    public UpgradeStats UpgradeStats { get; init; } =
        new() { DashAvailable = true, ArmorSlotUnlock = true, GearSlotUnlock = 2, QuickItemSlotUnlock = 2 };
}
