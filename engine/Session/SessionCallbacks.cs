using Draskel.Lockstep;

namespace Draskel.Engine;

/// <summary>The base of components that listen to a session: most views and managers. Their hooks are called while they are enabled.</summary>
public abstract class SessionCallbacks : Component
{
    // The arguments of the hook that runs.
    static Game currentGame = null!;
    static string why = "";

    static readonly HookList<SessionCallbacks>
        started = new(nameof(OnGameStarted), each => each.OnGameStarted(currentGame)),
        resynced = new(nameof(OnResynced), each => each.OnResynced(currentGame)),
        destroyed = new(nameof(OnGameDestroyed), each => each.OnGameDestroyed(currentGame)),
        viewUpdate = new(nameof(OnViewUpdate), each => each.OnViewUpdate(currentGame)),
        simulated = new(nameof(OnSimulated), each => each.OnSimulated(currentGame)),
        checksumError = new(nameof(OnChecksumError), each => each.OnChecksumError(currentGame)),
        calledOff = new(nameof(OnCalledOff), each => each.OnCalledOff(why)),
        loadBegun = new(nameof(OnSceneLoadBegun), each => each.OnSceneLoadBegun()),
        loadDone = new(nameof(OnSceneLoadDone), each => each.OnSceneLoadDone()),
        unloadBegun = new(nameof(OnSceneUnloadBegun), each => each.OnSceneUnloadBegun()),
        unloadDone = new(nameof(OnSceneUnloadDone), each => each.OnSceneUnloadDone());

    static readonly HookList<SessionCallbacks>[] all =
        [started, resynced, destroyed, viewUpdate, simulated, checksumError, calledOff, loadBegun, loadDone, unloadBegun, unloadDone];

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
        foreach (var list in all) list.Add(this);
        return base.Enlist();
    }

    internal static void TellStarted(Game game) => Tell(started, game);
    internal static void TellResynced(Game game) => Tell(resynced, game);
    internal static void TellDestroyed(Game game) => Tell(destroyed, game);
    internal static void TellSimulated(Game game) => Tell(simulated, game);
    internal static void TellChecksumError(Game game) => Tell(checksumError, game);

    internal static void TellCalledOff(string reason)
    {
        why = reason;
        calledOff.Run(evenBeforeStart: true);
    }

    internal static void TellLoadBegun() => loadBegun.Run(evenBeforeStart: true);
    internal static void TellLoadDone() => loadDone.Run(evenBeforeStart: true);
    internal static void TellUnloadBegun() => unloadBegun.Run(evenBeforeStart: true);
    internal static void TellUnloadDone() => unloadDone.Run(evenBeforeStart: true);

    internal static void UpdateViews()
    {
        if (Sessions.Game is { } game) Tell(viewUpdate, game);
    }

    internal static void DropDead()
    {
        foreach (var list in all) list.DropDead();
    }

    static void Tell(HookList<SessionCallbacks> hook, Game game)
    {
        currentGame = game;
        hook.Run(evenBeforeStart: true);
    }
}
