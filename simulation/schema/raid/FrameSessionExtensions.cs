namespace Draskel.Simulation;

/// <summary>What a frame knows of its session, as Draskel's own types.</summary>
public static class FrameSessionExtensions
{
    extension(Frame frame)
    {
        public RuntimeConfig RuntimeConfig => (RuntimeConfig)frame.Context.Config;

        public GameplaySettings? GameplaySettings => frame.RuntimeConfig.GameplaySettings.Find(frame);

        /// <summary>What the player brings into the session. Null: the player is a bot, or his data hasn't arrived yet.</summary>
        public RuntimePlayer? GetPlayerData(PlayerHandle player) => frame.GetPlayerData<RuntimePlayer>(player);
    }
}
