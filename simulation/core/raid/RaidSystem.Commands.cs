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

    /// <summary>A player counts once, however often he says it.</summary>
    private static void Mark(ref short slots, PlayerHandle player) => slots |= (short)(1 << player.Slot);

    /// <summary>Whether all players with a character are among the slots. Players who hadn't come yet were waited for before the raid was made. Spectators don't count.</summary>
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

/// <summary>A command that changes the running raid, or what it is made of.</summary>
internal interface IRaidCommand
{
    void Apply(Frame frame);
}
