namespace Draskel.Client;

/// <summary>What a <c>SocialPlayer</c> reads and does in his own game. Each player has a separate one, so that two can meet in one test.</summary>
public interface IPlayersGame
{
    bool IsAtHome { get; }

    /// <summary>A raid goes on without the player, who is asked whether he wants to return. False once its relay hasn't answered for a minute.</summary>
    bool MayReturnToRaid { get; }

    /// <summary>All raids, and which one is chosen.</summary>
    PlayDataInfo Raids { get; }

    /// <summary>What the player wears and looks like.</summary>
    SquadMemberLoadout Loadout { get; }

    /// <summary>The player's stash holds a weapon. A player who has none at all gets one in the raid.</summary>
    bool HasSpareWeapon { get; }

    /// <summary>Players are matched only with others of the same version.</summary>
    string SessionVersion { get; }

    /// <summary>The id of the last squad in which the player had a mate and that he hasn't left. It survives a crash. Empty: there is none.</summary>
    string LastSquad { get; set; }

    /// <summary>The rating changes that a server hasn't confirmed yet. They survive a crash. The player has another account on each server.</summary>
    UnconfirmedRating OwedBy(string server, string userId);
    void Keep(UnconfirmedRating owed);

    /// <summary>The ids of the players whom this player has met on that server.</summary>
    string[] MetAt(string server);
    void KeepMet(string server, string[] ids);

    /// <summary>The region of the nearest relays. Empty until it is known.</summary>
    string Region { get; }

    /// <summary>The region of the squad's leader, for the next raid. Null: <c>Region</c> counts.</summary>
    string? TempRegion { get; set; }

    /// <summary>Starts the chosen raid. Players who name the same room meet there. <c>players</c>: how many of them are expected. Bots take the other places,
    /// unless the squad plays without opponents.</summary>
    void StartRaid(string room, string region, int players, MultiplayerManager.SessionMode mode);
}
