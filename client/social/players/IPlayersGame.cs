namespace Draskel.Client;

/// The game of one player, as far as his squad has a say in it. Each has one, so that two can meet in one test.
public interface IPlayersGame
{
    bool IsAtHome { get; }

    /// All raids, and which one is chosen.
    PlayDataInfo Raids { get; }

    /// Where the nearest relays are.
    string Region { get; }

    /// The leader's, until the next raid begins.
    string? TempRegion { get; set; }

    /// Into the chosen raid. All who name the same room meet there; bots take the places that `players` leave.
    void StartRaid(string room, string region, int players, MultiplayerManager.SessionMode mode);
}
