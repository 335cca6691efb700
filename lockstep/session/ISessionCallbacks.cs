namespace Draskel.Lockstep;

/// <summary>The notifications of a session, in the order in which they come.</summary>
public interface ISessionCallbacks
{
    /// <summary>The session's frames exist. The client creates its views now, before the first events are delivered.</summary>
    void OnGameStarting(Game game) { }

    /// <summary>The session is about to run its ticks. The program calls <c>Game.SetPlayerData</c> here. A local session uses the data in its first tick, a
    /// networked one as soon as the relay has passed it on.</summary>
    void OnGameStarted(Game game) { }

    /// <summary>Asks for a local player's input for the next tick. It must match what the player sees his character do.</summary>
    PlayerInput PollInput(Game game, int slot);

    /// <summary>A verified tick was run.</summary>
    void OnSimulated(Game game) { }

    /// <summary>The frames have jumped to another tick. They were replaced by the relay's, or have skipped ticks that a returning player isn't shown.</summary>
    void OnResynced(Game game) { }

    /// <summary>This machine's frame differs from the relay's and is about to be replaced by it. This is the last chance to read the old one.</summary>
    void OnOverruled(Game game) { }

    /// <summary>This machine's frame differed from the relay's. <c>report</c> names the first fields that differ.</summary>
    void OnChecksumError(Game game, string report) { }

    /// <summary>The raid can't go on, through no fault of this machine's player, and the session is over. <c>why</c> is shown to him.</summary>
    void OnCalledOff(string why) { }

    void OnGameDestroyed(Game game) { }
}
