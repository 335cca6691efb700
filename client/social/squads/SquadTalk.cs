namespace Draskel.Client;

// What squad members write to each other. All of it travels as it stands, by the numbers of `PartyMessage`.

/// The leader looks for opponents. `soloMode`: for nobody, and sets out in a few seconds.
sealed record PartyMatchmakingInfo(string? PartyID, string? playID, string? region, string? RemoteTicket, bool soloMode);

/// The search has ended. Automatic: nobody was found, and the squad begins alone.
sealed record PlayCancel(bool automatic);

/// Into the room, at once. `duration`: how many seconds the search took. `soloMode`: as in `SelectedRaid`, which may have got lost.
sealed record PartyMatchmakingForceStart(string? MatchID, string? playID, string? region, float duration, bool soloMode);

/// `staysHome`: the others have set out, and he doesn't follow them.
sealed record SetReadyStatus(string? userID, bool ready, bool staysHome = false);

/// `soloMode`: without opponents from outside.
sealed record SelectedRaid(string? raidID, bool soloMode);

/// The number of a `PlayerStatusCode`.
sealed record SetStatus(string? userID, string? status);

sealed record KickInfo(string? userID);
