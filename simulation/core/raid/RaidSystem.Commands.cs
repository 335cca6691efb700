namespace Draskel.Simulation;

public sealed partial class RaidSystem
{
    private static void Apply(Frame frame, PlayerHandle sender, Command command)
    {
        switch (command)
        {
            case IRaidSetupCommand raid: raid.Apply(frame); break;
            case ReadyToStartCommand: Mark(ref frame.Global.PlayersReady, sender); break;

            // Players can confirm the start only when the raid's content is there.
            case ReadyToStartVerificationCommand when frame.Global.IsRaidReady: Mark(ref frame.Global.PlayersReadyToStart, sender); break;
            case KillAllEnemiesCommand kill: KillAllEnemies(frame, kill.Killer); break;
            case SetFriendlyCommand friendly: frame.Global.Friendly = friendly.IsFriendly; break;
            case SetSprintBonusCommand bonus: frame.Global.SprintBonus = bonus.SprintBonus; break;
        }
    }

    /// <summary>Marks the player's slot. He counts once, however often he sends the command.</summary>
    private static void Mark(ref short slots, PlayerHandle player) => slots |= (short)(1 << player.Slot);

    /// <summary>Whether <c>slots</c> has all players with a character. Spectators don't count. The raid has already waited for missing players before its
    /// content was made.</summary>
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

/// <summary>A command that creates a part of a raid, such as its map, loot or enemies, or marks the raid as ready.</summary>
internal interface IRaidSetupCommand
{
    void Apply(Frame frame);
}
