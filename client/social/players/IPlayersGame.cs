namespace Draskel.Client;

/// What a `SocialPlayer` reads and does in his own game. Each has a game of his own, so that two players can meet in one test.
public interface IPlayersGame
{
    bool IsAtHome { get; }

    /// All raids, and which one is chosen.
    PlayDataInfo Raids { get; }

    /// What the player wears and looks like.
    SquadMemberLoadout Loadout { get; }

    /// The player's stash holds a weapon. A player who has none at all gets one in the raid.
    bool HasSpareWeapon { get; }

    /// Players are matched only with others of the same version.
    string SessionVersion { get; }

    /// The id of the last squad in which the player had a mate and that he hasn't left. It survives a crash. Empty: there is none.
    string LastSquad { get; set; }

    /// The rating changes that a server hasn't confirmed yet. They survive a crash. The player has another account on each server.
    OwedRating OwedBy(string server, string userId);
    void Keep(OwedRating owed);

    /// The ids of the players whom this player has met on that server.
    string[] MetAt(string server);
    void KeepMet(string server, string[] ids);

    /// The region of the nearest relays. Empty until it is known.
    string Region { get; }

    /// The region of the squad's leader, for the next raid. Null: `Region` counts.
    string? TempRegion { get; set; }

    /// Starts the chosen raid. Players who name the same room meet there. `players`: how many of them are expected; bots take the other places.
    void StartRaid(string room, string region, int players, MultiplayerManager.SessionMode mode);
}
