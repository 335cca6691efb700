namespace Draskel.Lockstep;

/// <summary>The notifications that a session sends to the program.</summary>
public interface ISessionCallbacks
{
    /// <summary>The session's frames exist. The client creates its views now, before the first events are delivered.</summary>
    void OnGameStarting(Game game) { }

    /// <summary>The session is about to run its ticks. The program calls <c>Game.SetPlayerData</c> here. A local session uses the data in its first tick, a
    /// networked one as soon as the relay has passed it on.</summary>
    void OnGameStarted(Game game) { }

    /// <summary>Asks for a local player's input for the next tick.</summary>
    PlayerInput PollInput(Game game, int slot);

    /// <summary>A verified tick was run.</summary>
    void OnSimulated(Game game) { }

    /// <summary>The frames have jumped to another tick. Either the relay's frame has replaced them, or the player has joined late or come back, and the ticks
    /// that he missed have run without being shown.</summary>
    void OnResynced(Game game) { }

    /// <summary>This machine's frame differs from the relay's, which will soon replace it. Until then, the old frame can still be read.</summary>
    void OnOverruled(Game game) { }

    /// <summary>This machine's frame differed from the relay's. <c>report</c> names the first fields that differ.</summary>
    void OnChecksumError(Game game, string report) { }

    /// <summary>The raid can't go on, through no fault of this machine's player, and the session is over. <c>why</c> is shown to him.</summary>
    void OnCalledOff(string why) { }

    void OnGameDestroyed(Game game) { }
}
