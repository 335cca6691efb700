namespace Draskel.Lockstep;

/// How a session notifies the program around it, in the order of a session's life.
public interface ISessionCallbacks
{
    /// The frames exist and show the start. Views are made here, before the start's events are delivered.
    void OnGameStarting(Game game) { }

    /// The players' data goes out here, so that it belongs to the first tick.
    void OnGameStarted(Game game) { }

    /// Called before every tick for each local player. The result must be what the player sees his character do.
    PlayerInput PollInput(Game game, int slot);

    /// A verified tick was run.
    void OnSimulated(Game game) { }

    /// The frames have jumped: to the relay's, or over what a returning player isn't shown.
    void OnResynced(Game game) { }

    /// This machine's raid differs from the others', whose frame is about to replace its own. The own one can still be read.
    void OnOverruled(Game game) { }

    /// This machine's frame differed from the others'. The report names the first fields.
    void OnChecksumError(Game game, string report) { }

    /// The raid can't go on, through no fault of this machine's player, and the session is over. `why` is shown to him.
    void OnCalledOff(string why) { }

    void OnGameDestroyed(Game game) { }
}
