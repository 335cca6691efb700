namespace Draskel.Simulation;

/// Keeps cheaters out: who may send what, and until when. Each command names its rule beside its number, and only here they are asked.
public static class SenderRules
{
    extension(Frame frame)
    {
        /// No second player can come: whatever this one does, he does it to himself.
        public bool IsForOne => frame.PlayerCount == 1;

        /// A raid for several that hasn't begun yet: hands rest, and nobody is hurt.
        public bool HasYetToBegin =>
            !frame.IsForOne && !frame.RuntimeConfig.IsLobby && !frame.Global.Playing && frame.Global.GameStartFrame == 0;
    }

    internal static bool Allow(Frame frame, Command command) =>
        frame.IsForOne || command.Sender == Sender.Anybody || (command.Sender == Sender.Headquarters && frame.RuntimeConfig.IsLobby);
}
