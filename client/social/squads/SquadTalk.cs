namespace Draskel.Client;

// The messages between squad members. They are sent as they stand, so their names must not change. `PartyMessage` has their numbers.

/// The leader searches for opponents. `soloMode`: there is no search, and the raid begins in a few seconds.
sealed record PartyMatchmakingInfo(string? PartyID, string? playID, string? region, string? RemoteTicket, bool soloMode);

/// The search has ended. `automatic`: no opponents were found, and the squad begins alone.
sealed record PlayCancel(bool automatic);

/// The raid begins at once, in the room `MatchID`. `duration`: how many seconds the search took. `soloMode`: as in `SelectedRaid`, which may have got lost.
sealed record PartyMatchmakingForceStart(string? MatchID, string? playID, string? region, float duration, bool soloMode);

/// `staysHome`: the others are on their way into a raid, and this member doesn't follow them.
sealed record SetReadyStatus(string? userID, bool ready, bool staysHome = false);

/// `soloMode`: without opponents from outside.
sealed record SelectedRaid(string? raidID, bool soloMode);

/// `status`: the number of a `PlayerStatusCode`.
sealed record SetStatus(string? userID, string? status);

sealed record KickInfo(string? userID);
