namespace Draskel.Simulation;

/// <summary>What a frame knows of its session, as Draskel's own types.</summary>
public static class FrameSessionExtensions
{
    extension(Frame frame)
    {
        public RuntimeConfig RuntimeConfig => (RuntimeConfig)frame.Context.Config;

        public GameplaySettings? GameplaySettings => frame.RuntimeConfig.GameplaySettings.Find(frame);

        /// <summary>What the player brought. Null: for bots, and before it arrives.</summary>
        public RuntimePlayer? GetPlayerData(PlayerHandle player) => frame.GetPlayerData<RuntimePlayer>(player);
    }
}
