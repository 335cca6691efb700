using Draskel.Lockstep;

namespace Draskel.Engine;

/// <summary>Steps the session that runs, if there is one, and connects it with views and events.</summary>
public static class Sessions
{
    /// <summary>How long the meshes of unseen characters are kept after a session: the next one soon shows some of them again.</summary>
    private const int FramesToKeepLooks = 300;

    private static int _framesToDrop;

    // The session of this frame. A session that starts later in the frame waits for the next one.
    private static SessionRunner? _runner;

    /// <summary>Give these to every session that should be drawn.</summary>
    public static ISessionCallbacks Callbacks { get; } = new SessionListener();

    /// <summary>Returns the input of a player at this machine for the next tick. Null: the players do nothing.</summary>
    public static Func<Game, int, PlayerInput>? PollInput { get; set; }

    /// <summary>The game whose views are there. Null: there is no session, or its first frame is still to come.</summary>
    internal static Game? Game { get; private set; }

    /// <summary>Whether the session catches up. Many past ticks then run in one frame, so short sounds and effects are left out.</summary>
    internal static bool IsCatchingUp => Game is { IsCatchingUp: true };

    internal static void Simulate()
    {
        _runner = SessionRunner.Default;
        if (_runner != null)
        {
            // The relay doesn't wait for a slow machine, so a networked session has to know how long the frame really was.
            _runner.Receive();
            _runner.Tick(TimeSpan.FromSeconds(_runner.Session is NetworkedSession ? Clock.TrueDelta : Clock.Delta));
        }
        RaidPause.Update();
    }

    internal static void DeliverEvents()
    {
        if (_runner != null && _runner == SessionRunner.Default) _runner.DeliverEvents();
    }

    /// <summary>Frees the frames of ended sessions, which could be read until now.</summary>
    internal static void EndFrame()
    {
        SessionRunner.EndDrawnFrame();
        if (_framesToDrop > 0 && --_framesToDrop == 0) Mesh.DropUnseenCharacters();
    }

    internal static void Reset()
    {
        SessionRunner.ShutdownAll();
        SessionRunner.EndDrawnFrame();
        PollInput = null;
    }

    private sealed class SessionListener : ISessionCallbacks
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

        /// <summary>Destroys the views at once: they mustn't answer to the next session, whose entities have the same handles.</summary>
        public void OnGameDestroyed(Game game)
        {
            SessionCallbacks.TellDestroyed(game);
            EntityViews.DestroyAll();
            if (Game == game) Game = null;
            _framesToDrop = FramesToKeepLooks;
        }

        private static void Write(LogLevel level, string line)
        {
            if (level == LogLevel.Error) Log.Error(line);
            else if (level == LogLevel.Warning) Log.Warn(line);
            else Log.Info(line);
        }
    }
}
