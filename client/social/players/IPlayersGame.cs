namespace Draskel.Client;

/// The game of one player, as far as his squad has a say in it. Each has one, so that two can meet in one test.
public interface IPlayersGame
{
    bool IsAtHome { get; }

    /// All raids, and which one is chosen.
    PlayDataInfo Raids { get; }

    /// What he wears and looks like.
    SquadMemberLoadout Loadout { get; }

    /// Another weapon waits in his stash. Who has none at all gets one in the raid.
    bool HasSpareWeapon { get; }

    /// Only those of one version meet.
    string SessionVersion { get; }

    /// In which he wasn't alone, and that he hasn't left. Kept over a crash.
    string LastSquad { get; set; }

    /// Kept over a crash, too. Each server knows him under another account.
    OwedRating OwedBy(string server, string userId);
    void Keep(OwedRating owed);

    /// Whom he has met at that server, by their ids.
    string[] MetAt(string server);
    void KeepMet(string server, string[] ids);

    /// Where the nearest relays are. Empty until they are known.
    string Region { get; }

    /// The leader's, until the next raid begins.
    string? TempRegion { get; set; }

    /// Into the chosen raid. All who name the same room meet there; bots take the places that `players` leave.
    void StartRaid(string room, string region, int players, MultiplayerManager.SessionMode mode);
}
