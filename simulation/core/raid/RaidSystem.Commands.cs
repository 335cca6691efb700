namespace Draskel.Simulation;

public sealed partial class RaidSystem
{
    private static void Apply(Frame frame, PlayerHandle sender, Command command)
    {
        switch (command)
        {
            case IRaidCommand raid: raid.Apply(frame); break;
            case ReadyToStartCommand: Mark(ref frame.Global.PlayersReady, sender); break;

            // Nobody can confirm a raid that isn't there.
            case ReadyToStartVerificationCommand when frame.Global.IsRaidReady: Mark(ref frame.Global.PlayersReadyToStart, sender); break;
            case KillAllEnemiesCommand kill: KillAllEnemies(frame, kill.killer); break;
            case SetFriendlyCommand friendly: frame.Global.Friendly = friendly.IsFriendly; break;
            case SetSprintBonusCommand bonus: frame.Global.SprintBonus = bonus.SprintBonus; break;
        }
    }

    /// However often somebody says it, he counts once.
    private static void Mark(ref short slots, PlayerHandle player) => slots |= (short)(1 << player.Slot);

    /// All who are there. Whoever hasn't come yet is waited for before the raid is made, not now.
    private static bool AreAll(Frame frame, short slots)
    {
        foreach (var player in frame.Heap.List(frame.Global.Players))
        {
            if ((slots & (1 << player.Slot)) == 0) return false;
        }

        return slots != 0;
    }
}

/// A command that changes the running raid, or what it is made of.
internal interface IRaidCommand
{
    void Apply(Frame frame);
}
