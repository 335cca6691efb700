using Orleans.Concurrency;

namespace Draskel.Backend;

/// A player who is online, as others see him.
[GenerateSerializer, Immutable]
public sealed record Member([property: Id(0)] string UserId, [property: Id(1)] string Username, [property: Id(2)] string Status)
{
    public Presence ToPresence() => new(UserId, Username, Status);

    /// The presence of a player who didn't mean to leave: he has lost his connection, or ended his game. Clients know this by the missing status.
    public Presence ToLost() => new(UserId, Username, null);
}

/// What a relay learns about a player who enters one of its rooms: his squad, and what is played there. Empty `Mode`: the first player in the room chooses it.
[GenerateSerializer, Immutable]
public sealed record Entry(
    [property: Id(0)] string Squad, [property: Id(1)] bool IsLed, [property: Id(2)] string Leader, [property: Id(3)] bool IsMatch,
    [property: Id(4)] string Mode, [property: Id(5)] int People, [property: Id(6)] bool IsAlone)
{
    public Pass ToPass(string name) => new(Squad, IsLed, name, Leader, IsMatch, Mode == "" ? null : new(Mode, People, IsAlone));
}

/// A client's connection, as its player's grain sees it. It sorts messages by number, since they may overtake each other between hosts.
public interface ILine : IGrainObserver
{
    [OneWay] Task Send(long number, byte[] message);

    /// Closes the connection once all messages up to number `last` are sent. `isElsewhere`: the player is connected from somewhere else now.
    [OneWay] Task Close(bool isElsewhere, long last);
}

/// A player's grain. All of his requests, and all news for him, pass through it in one order.
///
/// Senders of news wait for each call to end: otherwise, two messages could change places between hosts. These calls interleave with the player's own requests:
/// otherwise, two players who notify each other would wait forever.
public interface IPlayer : IGrainWithStringKey
{
    /// Connects a client to its player. Its connection replaces an older one, and its session an older session. Returns the session's token, and since when it
    /// counts. `since`: null if the player has asked for the login, 0 if the game logs in by itself, or the value that was returned for the session that
    /// the game resumes.
    /// Returns null if the player has logged in elsewhere since then, or, for 0, is connected from elsewhere.
    Task<(string Token, long Since)?> Enter(ILine connection, string username, long? since = null);

    /// The connection was closed.
    Task Leave(ILine connection);

    /// Carries out a client's request. The answer is sent through the connection, as the message with the returned number. 0: the player has no connection
    /// here, perhaps because his grain's host has died. Null: another connection has replaced this one. In both cases nothing was done.
    Task<long?> Request(ILine connection, byte[] message);

    /// Called every few seconds by the connection's host, since either side may vanish without notice. False: the grain knows of no connection, so this one
    /// would get no news. Null: another connection has replaced this one.
    [AlwaysInterleave, ResponseTimeout("00:00:05")] Task<bool?> KeepLine(ILine connection);

    /// Null: the player isn't online, or doesn't show it.
    [AlwaysInterleave, ResponseTimeout("00:00:05")] Task<Member?> Look();

    /// True also for a player who hides that he is online.
    [AlwaysInterleave, ResponseTimeout("00:00:05")] Task<bool> HasLine();

    [AlwaysInterleave, ResponseTimeout("00:00:05")] Task Tell(byte[] news);

    /// Sends news about the player `userId`, if this one follows him.
    [AlwaysInterleave, ResponseTimeout("00:00:05")] Task TellOf(string userId, byte[] news);

    /// Notifies the player of something that a stranger has done. If strangers do much at once, he is only notified that his lists have changed.
    [AlwaysInterleave, ResponseTimeout("00:00:05")] Task TellOfStranger(string userId, NotificationCode code);

    /// False: the player has just got too many invitations, and doesn't see this one.
    [AlwaysInterleave, ResponseTimeout("00:00:05")] Task<bool> TellInvitation(string friend, byte[] news);

    /// Sends news of the player's squad, together with the squad's new state.
    [AlwaysInterleave, ResponseTimeout("00:00:05")] Task TellSquad(Squad squad, byte[] news);

    [AlwaysInterleave, ResponseTimeout("00:00:05")] Task TellMatched(FoundMatch match, string ticket);

    /// Asked by relays. `game`: the key that the player's game has chosen for relays. Null: he may not enter this room, or not with that game.
    [AlwaysInterleave, ResponseTimeout("00:00:05")] Task<Entry?> MayEnter(Guid game, string room);
}
