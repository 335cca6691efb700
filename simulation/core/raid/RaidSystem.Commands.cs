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

    /// All who play. Whoever hasn't come yet is waited for before the raid is made, not now. Who only watches is never asked.
    private static bool AreAll(Frame frame, int slots)
    {
        foreach (var character in frame.Each<PlayerLink>())
        {
            var player = frame.Ref<PlayerLink>(character).Player;
            if (!player.IsNone && (slots & (1 << player.Slot)) == 0) return false;
        }

        return slots != 0;
    }
}

/// A command that changes the running raid, or what it is made of.
internal interface IRaidCommand
{
    void Apply(Frame frame);
}
