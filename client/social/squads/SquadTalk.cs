namespace Draskel.Client;

// These records are the messages between squad members. They are sent as JSON, so their members' names must not change. `PartyMessage` has the messages'
// numbers.

/// <summary>The leader searches for opponents. <c>soloMode</c>: there is no search, and the raid begins in a few seconds.</summary>
sealed record PartyMatchmakingInfo(string? PartyID, string? playID, string? region, string? RemoteTicket, bool soloMode);

/// <summary>The search has ended. <c>automatic</c>: no opponents were found, and the squad begins alone.</summary>
sealed record PlayCancel(bool automatic);

/// <summary>The raid begins at once, in the room <c>MatchID</c>. <c>duration</c>: how many seconds the search took. <c>soloMode</c>: the squad plays without
/// other players. <c>SelectedRaid</c> has said so before, but that message may have got lost.</summary>
sealed record PartyMatchmakingForceStart(string? MatchID, string? playID, string? region, float duration, bool soloMode);

/// <summary><c>staysHome</c>: the others are on their way into a raid, and this member doesn't follow them.</summary>
sealed record SetReadyStatus(string? userID, bool ready, bool staysHome = false);

/// <summary>The leader has chosen a raid. <c>soloMode</c>: the squad plays it without other players.</summary>
sealed record SelectedRaid(string? raidID, bool soloMode);

/// <summary><c>status</c>: the number of a <c>PlayerStatusCode</c>.</summary>
sealed record SetStatus(string? userID, string? status);

sealed record KickInfo(string? userID);
