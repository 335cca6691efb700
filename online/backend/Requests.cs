namespace Draskel.Online;

/// <summary>A request from a client to the server. The name of its type says what the client wants, and its members are the arguments.</summary>
internal abstract record ClientRequest;

/// <summary>A request with an answer.</summary>
internal abstract record ClientRequest<T> : ClientRequest;

/// <summary>Logs a player in. <c>Game</c> tells other programs apart, and <c>Protocol</c> other versions; neither is a secret. The first four members must keep
/// their names. Otherwise, older games couldn't be told that they are too old.
/// <para><c>Since</c>: the <c>Session.Since</c> of the session that the game resumes. The server refuses it if the player has logged in elsewhere since then.
/// 0: the game logs in by itself, but only if the player isn't connected already. Null: the player logs in himself.</para>
/// <para><c>Rules</c>: the hash of the rules by which the game plays. Null: the server doesn't compare them, since this game has started it, or the player has
/// chosen it by its address.</para></summary>
internal sealed record Login(string DeviceId, bool Create, string Game, int Protocol, FormerId? Former = null, long? Since = null, ulong? Rules = null) : ClientRequest<Session>;

internal sealed record Logout : ClientRequest;
internal sealed record ReadAccount : ClientRequest<Account>;
internal sealed record ChangeNames(string Username, string DisplayName) : ClientRequest;
internal sealed record ReadUsers(string[] Ids) : ClientRequest<User[]>;
internal sealed record ListFriends(int State, int Limit, string? Cursor) : ClientRequest<FriendEntry[]>;
internal sealed record AddFriends(string[] Ids, string[] Usernames) : ClientRequest;
internal sealed record DeleteFriends(string[] Ids) : ClientRequest;
internal sealed record ReadRank(string Board, string Owner, int Limit) : ClientRequest<Rank[]>;
internal sealed record Call(Procedure Procedure, string Json) : ClientRequest<string>;
internal sealed record ListRegions : ClientRequest<Region[]>;

/// <summary>Finds the relay for a room. <c>Key</c>: with this key the player's game will enter the relay. <c>Mode</c> and <c>IsAlone</c>: which mode his squad
/// plays, and whether it wants no opponents. The server only uses these two if the squad's leader sends them for his own room.</summary>
internal sealed record FindRelay(string Room, string Region, Guid Key, string Mode, bool IsAlone) : ClientRequest<RelayAccess>;

internal sealed record Open(string Token, bool AppearOnline, string Language) : ClientRequest;

/// <summary>Takes the player offline: he gets no more events, and other players see him leave. The connection stays open for <c>Logout</c>.</summary>
internal sealed record Close : ClientRequest;

internal sealed record SetStatus(string Status) : ClientRequest;
internal sealed record Follow(string[] UserIds) : ClientRequest<Presence[]>;
internal sealed record CreateParty(bool Open, int MaxSize) : ClientRequest<Party>;
internal sealed record JoinParty(string PartyId, bool Again) : ClientRequest;
internal sealed record LeaveParty(string PartyId) : ClientRequest;
internal sealed record SendPartyData(string PartyId, PartyMessage OpCode, string Text) : ClientRequest;
internal sealed record Search(string PartyId, string Query, int MinCount, int MaxCount, Dictionary<string, string> Properties) : ClientRequest<PartyTicket>;
internal sealed record CancelSearch(string PartyId, string Ticket) : ClientRequest;
internal sealed record JoinMatch(string MatchId, string Token) : ClientRequest<Match>;

/// <summary>Asks a server to end, so that its port becomes free. A server that is started by hand sends this to the server that has the port. Only a server
/// that a game has started obeys.</summary>
internal sealed record MakeWay : ClientRequest<bool>;

/// <summary>Reports which rooms a relay holds. A relay in a program of its own sends this every second. The answer is the secret with which the relay checks
/// players.</summary>
internal sealed record AnnounceRelay(string Key, Region Relay, string[] Rooms) : ClientRequest<string>;

/// <summary>A relay asks whether this user may enter the room, with the game that has this key. Null: he may not.</summary>
internal sealed record MayEnter(string Key, string UserId, Guid Game, string Room) : ClientRequest<Pass?>;
