using Draskel.Lockstep;

namespace Draskel.Engine;

/// Drives the raid that runs, if one does, and brings it to the picture.
public static class Sessions
{
    /// After the end of a session the next one soon shows the characters that go on.
    const int FramesToKeepLooks = 300;

    static int framesToDrop;

    // The session of this frame. One that starts later in it waits for the next.
    static SessionRunner? runner;

    /// To be handed to every session that should be drawn.
    public static ISessionCallbacks Callbacks { get; } = new Host();

    /// Asked before every tick for each player at this machine. Without it their hands rest.
    public static Func<Game, int, PlayerInput>? PollInput { get; set; }

    /// The game whose views are there: none before a session's first frame.
    internal static Game? Game { get; private set; }

    /// What is told now is old news, many seconds of it in one frame: short sounds and effects are left out.
    internal static bool IsCatchingUp => Game is { IsCatchingUp: true };

    internal static void Simulate()
    {
        runner = SessionRunner.Default;
        if (runner != null)
        {
            runner.Receive();
            runner.Tick(TimeSpan.FromSeconds(Clock.Delta));
        }
        RaidPause.Look();
    }

    internal static void DeliverEvents()
    {
        if (runner != null && runner == SessionRunner.Default) runner.DeliverEvents();
    }

    /// Until now the frames of ended sessions could be read.
    internal static void EndFrame()
    {
        SessionRunner.EndDrawnFrame();
        if (framesToDrop > 0 && --framesToDrop == 0) Mesh.DropUnseenCharacters();
    }

    internal static void Reset()
    {
        SessionRunner.ShutdownAll();
        SessionRunner.EndDrawnFrame();
        PollInput = null;
    }

    sealed class Host : ISessionCallbacks
    {
        public void OnGameStarting(Game game)
        {
            Game = game;
            game.Context.Log.Written = Write;
            game.Context.Events.Published = SimulationEvents.Show;
            game.Context.Events.Proven = SimulationEvents.Prove;
            EntityViews.Show();
        }

        public void OnGameStarted(Game game) => SessionCallbacks.TellStarted(game);

        public PlayerInput PollInput(Game game, int slot)
        {
            try { return Sessions.PollInput?.Invoke(game, slot) ?? default; }
            catch (Exception e)
            {
                Log.Exception(e);
                return default;
            }
        }

        public void OnSimulated(Game game) => SessionCallbacks.TellSimulated(game);
        public void OnResynced(Game game) => SessionCallbacks.TellResynced(game);

        public void OnOverruled(Game game) => SessionCallbacks.TellChecksumError(game);
        public void OnChecksumError(Game game, string report) => Log.Error(report);
        public void OnCalledOff(string why) => SessionCallbacks.TellCalledOff(why);

        /// The views die at once: they can't answer the next session, whose entities have the same names.
        public void OnGameDestroyed(Game game)
        {
            SessionCallbacks.TellDestroyed(game);
            EntityViews.DestroyAll();
            if (Game == game) Game = null;
            framesToDrop = FramesToKeepLooks;
        }

        static void Write(LogLevel level, string line)
        {
            if (level == LogLevel.Error) Log.Error(line);
            else if (level == LogLevel.Warning) Log.Warn(line);
            else Log.Info(line);
        }
    }
}
