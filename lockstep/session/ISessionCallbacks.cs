namespace Draskel.Lockstep;

/// <summary>How a session notifies the program around it, in the order of a session's life.</summary>
public interface ISessionCallbacks
{
    /// <summary>The frames exist and show the start. Views are made here, before the start's events are delivered.</summary>
    void OnGameStarting(Game game) { }

    /// <summary>The players' data goes out here, so that it belongs to the first tick.</summary>
    void OnGameStarted(Game game) { }

    /// <summary>Called before every tick for each local player. The result must be what the player sees his character do.</summary>
    PlayerInput PollInput(Game game, int slot);

    /// <summary>A verified tick was run.</summary>
    void OnSimulated(Game game) { }

    /// <summary>The frames have jumped: to the relay's, or over what a returning player isn't shown.</summary>
    void OnResynced(Game game) { }

    /// <summary>This machine's raid differs from the others', whose frame is about to replace its own. The own one can still be read.</summary>
    void OnOverruled(Game game) { }

    /// <summary>This machine's frame differed from the others'. The report names the first fields.</summary>
    void OnChecksumError(Game game, string report) { }

    /// <summary>The raid can't go on, through no fault of this machine's player, and the session is over. <c>why</c> is shown to him.</summary>
    void OnCalledOff(string why) { }

    void OnGameDestroyed(Game game) { }
}
