namespace Draskel.Online;

/// <summary>What a client may ask of the server. The name of its type says what, its members are the arguments.</summary>
internal abstract record ClientRequest;

/// <summary>A request with an answer.</summary>
internal abstract record ClientRequest<T> : ClientRequest;

/// <summary><c>Game</c> tells other programs apart and <c>Protocol</c> other versions; neither is a secret. The first four keep their names for good. Otherwise, older games
/// wouldn't be told that they are old.
/// <c>Since</c>: that of the session that a game takes up again by itself. It gives way to a newer one. 0: the game logs in by itself while the
/// player isn't connected. Null: the player logs in.
/// <c>Rules</c>: the hash of the rules by which the game plays. Null: it has started the server itself.</summary>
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

/// <summary><c>Key</c>: the one with which the player's game will greet the relay. <c>Mode</c> and <c>IsAlone</c>: what his squad plays, and that it wants no opponents. They only
/// count from the leader, for his own room.</summary>
internal sealed record FindRelay(string Room, string Region, Guid Key, string Mode, bool IsAlone) : ClientRequest<RelayAccess>;

internal sealed record Open(string Token, bool AppearOnline, string Language) : ClientRequest;

/// <summary>The player gets no more events, and others see him leave. The connection stays for <c>Logout</c>.</summary>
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

/// <summary>A server that is started by hand asks for the port of one that a game has started.</summary>
internal sealed record MakeWay : ClientRequest<bool>;

/// <summary>A relay in a program of its own says every second which rooms it holds, and gets the secret by which it knows players.</summary>
internal sealed record AnnounceRelay(string Key, Region Relay, string[] Rooms) : ClientRequest<string>;

/// <summary>A relay asks whether this user may enter the room, with the game that has this key. Null: he may not.</summary>
internal sealed record MayEnter(string Key, string UserId, Guid Game, string Room) : ClientRequest<Pass?>;
