namespace Draskel.Simulation;

/// What a frame knows of its session, as Draskel's own types.
public static class SessionFrame
{
    extension(Frame frame)
    {
        public RuntimeConfig RuntimeConfig => (RuntimeConfig)frame.Context.Config;

        public GameplaySettings? GameplaySettings => frame.RuntimeConfig.GameplaySettings.Find(frame);

        /// What the player brought. Null: for bots, and before it arrives.
        public RuntimePlayer? GetPlayerData(PlayerHandle player) => frame.GetPlayerData<RuntimePlayer>(player);
    }
}
