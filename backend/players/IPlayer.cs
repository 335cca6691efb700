using Orleans.Concurrency;

namespace Draskel.Backend;

/// <summary>A player who is online, as others see him.</summary>
[GenerateSerializer, Immutable]
public sealed record Member([property: Id(0)] string UserId, [property: Id(1)] string Username, [property: Id(2)] string Status)
{
    public Presence ToPresence() => new(UserId, Username, Status);

    /// <summary>The presence of a player who didn't mean to leave his squad: he has lost his connection, or ended his game. Clients know this by the missing
    /// status.</summary>
    public Presence ToLost() => new(UserId, Username, null);
}

/// <summary>What a relay learns about a player who enters one of its rooms: his squad, and which raid the room plays. Empty <c>Mode</c>: the first player in
/// the room chooses the raid.</summary>
[GenerateSerializer, Immutable]
public sealed record Entry(
    [property: Id(0)] string Squad, [property: Id(1)] bool IsLed, [property: Id(2)] string Leader, [property: Id(3)] bool IsMatch,
    [property: Id(4)] string Mode, [property: Id(5)] int People, [property: Id(6)] bool IsAlone)
{
    public Pass ToPass(string name) => new(Squad, IsLed, name, Leader, IsMatch, Mode == "" ? null : new(Mode, People, IsAlone));
}

/// <summary>A client's connection, as its player's grain sees it. It sorts messages by number, since they may overtake each other between hosts.</summary>
public interface ILine : IGrainObserver
{
    [OneWay] Task Send(long number, byte[] message);

    /// <summary>Closes the connection once all messages up to number <c>last</c> are sent. <c>isElsewhere</c>: the player is connected from somewhere else now.</summary>
    [OneWay] Task Close(bool isElsewhere, long last);
}

/// <summary>A player's grain. All of his requests, and all news for him, pass through it in one order.
/// <para>Senders of news wait for each call to end: otherwise, two messages could change places between hosts. These calls interleave with the player's own requests:
/// otherwise, two players who notify each other would wait forever.</para></summary>
public interface IPlayer : IGrainWithStringKey
{
    /// <summary>Connects a client to its player. Its connection and session replace older ones. Returns the session's token, and the time from which the
    /// session counts. Null: the client may not log in, since the player has logged in elsewhere since then or, if <c>since</c> is 0, is connected from
    /// elsewhere.
    /// <para><c>since</c> is null if the player has asked for the login, and 0 if the game logs in by itself. A game that resumes a session passes the time
    /// that was returned for it.</para></summary>
    Task<(string Token, long Since)?> Enter(ILine connection, string username, long? since = null);

    /// <summary>The connection was closed.</summary>
    Task Leave(ILine connection);

    /// <summary>Carries out a client's request. The answer is sent through the connection, as the message with the returned number. 0: the player has no connection
    /// here, perhaps because his grain's host has died. Null: another connection has replaced this one. In both cases nothing was done.</summary>
    Task<long?> Request(ILine connection, byte[] message);

    /// <summary>Called every few seconds by the host that has the connection, since that host or this grain may die without notice. False: the grain knows of
    /// no connection, so this one would get no news. Null: another connection has replaced this one.</summary>
    [AlwaysInterleave, ResponseTimeout("00:00:05")] Task<bool?> KeepLine(ILine connection);

    /// <summary>The player as others see him. Null: he is offline, or hides that he is online.</summary>
    [AlwaysInterleave, ResponseTimeout("00:00:05")] Task<Member?> Look();

    /// <summary>Whether the player is connected, even if he hides that he is online.</summary>
    [AlwaysInterleave, ResponseTimeout("00:00:05")] Task<bool> HasLine();

    [AlwaysInterleave, ResponseTimeout("00:00:05")] Task Tell(byte[] news);

    /// <summary>Sends this player news about another one, <c>userId</c>. He gets it only if his game follows that player.</summary>
    [AlwaysInterleave, ResponseTimeout("00:00:05")] Task TellOf(string userId, byte[] news);

    /// <summary>Notifies the player of something that a stranger has done. If strangers do much at once, he is only notified that his lists have changed.</summary>
    [AlwaysInterleave, ResponseTimeout("00:00:05")] Task TellOfStranger(string userId, NotificationCode code);

    /// <summary>Shows the player a friend's invitation. False: he has just got too many invitations, and doesn't see this one.</summary>
    [AlwaysInterleave, ResponseTimeout("00:00:05")] Task<bool> TellInvitation(string friend, byte[] news);

    /// <summary>Sends news of the player's squad, together with the squad's new state.</summary>
    [AlwaysInterleave, ResponseTimeout("00:00:05")] Task TellSquad(Squad squad, byte[] news);

    [AlwaysInterleave, ResponseTimeout("00:00:05")] Task TellMatched(FoundMatch match, string ticket);

    /// <summary>Answers a relay whether the player may enter a room. <c>game</c>: the key that the player's game has chosen for relays. Null: he may not enter
    /// this room, or not with that game.</summary>
    [AlwaysInterleave, ResponseTimeout("00:00:05")] Task<Entry?> MayEnter(Guid game, string room);
}
