using Draskel.Lockstep;

namespace Draskel.Engine;

/// <summary>The base of components that listen to a session: most views and managers. Their hooks are called while they are enabled.</summary>
public abstract class SessionCallbacks : Component
{
    // The arguments of the hook that runs.
    private static Game _currentGame = null!;
    private static string _why = "";

    private static readonly HookList<SessionCallbacks>
        Started = new(nameof(OnGameStarted), each => each.OnGameStarted(_currentGame)),
        Resynced = new(nameof(OnResynced), each => each.OnResynced(_currentGame)),
        Destroyed = new(nameof(OnGameDestroyed), each => each.OnGameDestroyed(_currentGame)),
        ViewUpdate = new(nameof(OnViewUpdate), each => each.OnViewUpdate(_currentGame)),
        Simulated = new(nameof(OnSimulated), each => each.OnSimulated(_currentGame)),
        ChecksumError = new(nameof(OnChecksumError), each => each.OnChecksumError(_currentGame)),
        CalledOff = new(nameof(OnCalledOff), each => each.OnCalledOff(_why)),
        LoadBegun = new(nameof(OnSceneLoadBegun), each => each.OnSceneLoadBegun()),
        LoadDone = new(nameof(OnSceneLoadDone), each => each.OnSceneLoadDone()),
        UnloadBegun = new(nameof(OnSceneUnloadBegun), each => each.OnSceneUnloadBegun()),
        UnloadDone = new(nameof(OnSceneUnloadDone), each => each.OnSceneUnloadDone());

    private static readonly HookList<SessionCallbacks>[] All =
        [Started, Resynced, Destroyed, ViewUpdate, Simulated, ChecksumError, CalledOff, LoadBegun, LoadDone, UnloadBegun, UnloadDone];

    /// <summary>Called when the session is about to run its ticks. In a local session, player data that is sent here belongs to the first tick. In a networked
    /// one, it is used as soon as the relay has passed it on.</summary>
    protected internal virtual void OnGameStarted(Game game) { }

    /// <summary>Called when the frames have jumped to another tick: the relay's have replaced them, or they have skipped ticks that a returning player isn't
    /// shown.</summary>
    protected internal virtual void OnResynced(Game game) { }
    protected internal virtual void OnGameDestroyed(Game game) { }

    /// <summary>Called once a frame, when all views have their places, before animation and events.</summary>
    protected internal virtual void OnViewUpdate(Game game) { }

    /// <summary>Called after each verified tick, except for ticks that a returning player isn't shown.</summary>
    protected internal virtual void OnSimulated(Game game) { }

    /// <summary>Called when the scene of the raid's map is about to be built.</summary>
    protected internal virtual void OnSceneLoadBegun() { }
    protected internal virtual void OnSceneLoadDone() { }
    protected internal virtual void OnSceneUnloadBegun() { }
    protected internal virtual void OnSceneUnloadDone() { }

    /// <summary>Called when this machine's frame differs from that of the other machines, which will replace it.</summary>
    protected internal virtual void OnChecksumError(Game game) { }

    /// <summary>Called when the session has ended for a reason that doesn't lie at this machine. <c>why</c> is shown to the player.</summary>
    protected internal virtual void OnCalledOff(string why) { }

    internal override long Enlist()
    {
        foreach (var list in All) list.Add(this);
        return base.Enlist();
    }

    internal static void TellStarted(Game game) => Tell(Started, game);
    internal static void TellResynced(Game game) => Tell(Resynced, game);
    internal static void TellDestroyed(Game game) => Tell(Destroyed, game);
    internal static void TellSimulated(Game game) => Tell(Simulated, game);
    internal static void TellChecksumError(Game game) => Tell(ChecksumError, game);

    internal static void TellCalledOff(string reason)
    {
        _why = reason;
        CalledOff.Run(evenBeforeStart: true);
    }

    internal static void TellLoadBegun() => LoadBegun.Run(evenBeforeStart: true);
    internal static void TellLoadDone() => LoadDone.Run(evenBeforeStart: true);
    internal static void TellUnloadBegun() => UnloadBegun.Run(evenBeforeStart: true);
    internal static void TellUnloadDone() => UnloadDone.Run(evenBeforeStart: true);

    internal static void UpdateViews()
    {
        if (Sessions.Game is { } game) Tell(ViewUpdate, game);
    }

    internal static void DropDead()
    {
        foreach (var list in All) list.DropDead();
    }

    private static void Tell(HookList<SessionCallbacks> hook, Game game)
    {
        _currentGame = game;
        hook.Run(evenBeforeStart: true);
    }
}
