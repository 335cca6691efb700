using Orleans.Concurrency;

namespace Draskel.Backend;

/// Somebody who is online, as others hear of him.
[GenerateSerializer, Immutable]
public sealed record Member([property: Id(0)] string UserId, [property: Id(1)] string Username, [property: Id(2)] string Status)
{
    public Presence ToPresence() => new(UserId, Username, Status);

    /// For those whom he hasn't meant to leave.
    public Presence ToLost() => new(UserId, Username, null);
}

/// With whom somebody belongs together in a relay's room, and what is played there. No `Mode`: whoever comes first says it.
[GenerateSerializer, Immutable]
public sealed record Entry(
    [property: Id(0)] string Squad, [property: Id(1)] bool IsLed, [property: Id(2)] string Leader, [property: Id(3)] bool IsMatch,
    [property: Id(4)] string Mode, [property: Id(5)] int People, [property: Id(6)] bool IsAlone)
{
    public Pass ToPass(string name) => new(Squad, IsLed, name, Leader, IsMatch, Mode == "" ? null : new(Mode, People, IsAlone));
}

/// The client's end of the line. It sorts what it gets by number, since messages between hosts overtake each other.
public interface ILine : IGrainObserver
{
    [OneWay] Task Send(long number, byte[] message);

    /// As soon as everything up to the message `last` has gone out.
    [OneWay] Task Close(bool isElsewhere, long last);
}

/// Everything that a player asks and hears passes through here, in one order.
///
/// Whatever others tell him is awaited by them, or two messages could change places between hosts. It interleaves with his own requests, or
/// two players who tell each other something would wait for ever.
public interface IPlayer : IGrainWithStringKey
{
    /// A new line takes the place of the old one, and a new session too: answers with its token and since when it counts. `since`: of the
    /// session that it continues, or 0 for a game that was left on. Null: the player has logged in somewhere else after that, or is connected from
    /// there.
    Task<(string Token, long Since)?> Enter(ILine line, string username, long? since = null);

    /// The line is closed.
    Task Leave(ILine line);

    /// The answer comes through the line, under this number. 0: this player has no line here. His host may have died. None: another line has
    /// taken this one's place, and nothing was done.
    Task<long?> Request(ILine line, byte[] message);

    /// The line's host says so again and again, since either side may go without a word. False: he has none here, so this one brings him no
    /// news. None: another line has taken its place.
    [AlwaysInterleave, ResponseTimeout("00:00:05")] Task<bool?> KeepLine(ILine line);

    /// None: he isn't online.
    [AlwaysInterleave, ResponseTimeout("00:00:05")] Task<Member?> Look();

    /// Also when he doesn't show that he is online.
    [AlwaysInterleave, ResponseTimeout("00:00:05")] Task<bool> HasLine();

    [AlwaysInterleave, ResponseTimeout("00:00:05")] Task Tell(byte[] news);

    /// Of somebody whom he may follow.
    [AlwaysInterleave, ResponseTimeout("00:00:05")] Task TellOf(string userId, byte[] news);

    /// Of somebody who needn't be his friend. Of many at once he hears only that there is something.
    [AlwaysInterleave, ResponseTimeout("00:00:05")] Task TellOfStranger(string userId, NotificationCode code);

    /// False: he has just heard enough of them.
    [AlwaysInterleave, ResponseTimeout("00:00:05")] Task<bool> TellInvitation(string friend, byte[] news);

    /// Of his squad, and how it is now.
    [AlwaysInterleave, ResponseTimeout("00:00:05")] Task TellSquad(Squad squad, byte[] news);

    [AlwaysInterleave, ResponseTimeout("00:00:05")] Task TellMatched(FoundMatch match, string ticket);

    /// `game`: the key that his game has named here. None: he may not enter that room of a relay, or not with that game.
    [AlwaysInterleave, ResponseTimeout("00:00:05")] Task<Entry?> MayEnter(Guid game, string room);
}
