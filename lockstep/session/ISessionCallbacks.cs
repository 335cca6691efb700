namespace Draskel.Lockstep;

/// What a session tells the program around it, in the order of a session's life.
public interface ISessionCallbacks
{
    /// The frames exist and show the start. Views are made here, before the start's events are told.
    void OnGameStarting(Game game) { }

    /// The players' data goes out here, so that it belongs to the first tick.
    void OnGameStarted(Game game) { }

    /// Asked before every tick for each local player. Must answer the same bits that the player sees acted out.
    PlayerInput PollInput(Game game, int slot);

    /// A tick was run for good.
    void OnSimulated(Game game) { }

    /// The frames were replaced by somebody else's.
    void OnResynced(Game game) { }

    /// This machine has another raid than the others, whose frame is about to take its place. Its own can still be read.
    void OnOverruled(Game game) { }

    /// This machine's frame differed from the others'. The report names the first fields.
    void OnChecksumError(Game game, string report) { }

    /// The raid can't go on, through nobody's doing at this machine, and the session is over. `why` is for the player.
    void OnCalledOff(string why) { }

    void OnGameDestroyed(Game game) { }
}
