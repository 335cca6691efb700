namespace Draskel.Simulation;

public sealed partial class RaidSystem
{
    private static void Apply(Frame frame, PlayerHandle sender, Command command)
    {
        // The raid's content comes from the leader alone.
        if (command is IRaidContentCommand content)
        {
            if (sender == frame.Global.Leader) content.Apply(frame);
            return;
        }

        switch (command)
        {
            case IRaidCommand raid: raid.Apply(frame); break;
            case ReadyToStartVerificationCommand: frame.Global.PlayersReadyToStart++; break;
            case ReadyToStartCommand: frame.Global.PlayersReady++; break;
            case KillAllEnemiesCommand kill: KillAllEnemies(frame, kill.killer); break;
            case SetFriendlyCommand friendly: frame.Global.Friendly = friendly.IsFriendly; break;
            case SetSprintBonusCommand bonus: frame.Global.SprintBonus = bonus.SprintBonus; break;
        }
    }
}

/// A command that changes the running raid.
internal interface IRaidCommand
{
    void Apply(Frame frame);
}

/// A part of the raid's content, as the leader's client has made it up.
internal interface IRaidContentCommand : IRaidCommand;
