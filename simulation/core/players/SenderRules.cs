namespace Draskel.Simulation;

/// <summary>Keeps cheaters out: says which players can send which commands. Each command names its rule beside its number, and only this class applies them.</summary>
public static class SenderRules
{
    extension(Frame frame)
    {
        /// <summary>Whether the session has room for one player only. He can cheat, since it harms nobody else.</summary>
        public bool IsForOne => frame.PlayerCount == 1;

        /// <summary>Whether this is a raid for several players that hasn't begun yet. Until then, input doesn't count, and no character is hurt.</summary>
        public bool HasYetToBegin =>
            !frame.IsForOne && !frame.RuntimeConfig.IsLobby && !frame.Global.Playing && frame.Global.GameStartFrame == 0;
    }

    internal static bool Allow(Frame frame, Command command) =>
        frame.IsForOne || command.Sender == Sender.Anybody || (command.Sender == Sender.Headquarters && frame.RuntimeConfig.IsLobby);
}
