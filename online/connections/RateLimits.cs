namespace Draskel.Online;

/// <summary>Limits how much work one player or network may cause the relay, on all connections together. Opening more connections doesn't raise the
/// limits.</summary>
internal sealed class RateLimits(RateLimitKey limitKey)
{
    /// <summary>How long it takes until all limits are full again.</summary>
    public static readonly TimeSpan TimeToFill = TimeSpan.FromSeconds(90);

    /// <summary>How long a client may exceed its limits. An honest client exceeds them for less time, after its machine has hung for a moment.</summary>
    private static readonly TimeSpan TimeToCalmDown = TimeSpan.FromSeconds(5);

    /// <summary>Limits new connections. A game needs one, and another each time its player comes back.</summary>
    private readonly TokenBucket _lines = new(most: 20 * limitKey.Players, perSecond: limitKey.Players);

    /// <summary>Limits messages from the player. A game sends up to 150 a second.</summary>
    private readonly TokenBucket _messages = new(most: 4000 * limitKey.Players, perSecond: 1000 * limitKey.Players);

    /// <summary>Limits the bytes that are sent to the player. A raid needs 4,000 a second, and a player who joins late gets up to a megabyte at once. Without a
    /// limit, the sockets' library would repeat what he doesn't acknowledge thirty times a second.</summary>
    private readonly TokenBucket _answers = new(most: (4 << 20) * limitKey.Players, perSecond: 50_000 * limitKey.Players);

    // A network's reserve, for connections that need no more than a game does. Otherwise, one
    // player who has used up the network's limits would throw out his neighbours.
    private readonly TokenBucket _spareMessages = new(most: 2000 * (limitKey.Players - 1), perSecond: 800 * (limitKey.Players - 1));
    private readonly TokenBucket _spareAnswers = new(most: (1 << 18) * (limitKey.Players - 1), perSecond: 15_000 * (limitKey.Players - 1));

    private readonly Queue<RelayConnection> _remembered = new();
    private TimeSpan _tooMuchSince, _tooMuchAt = TimeSpan.MinValue;

    public RateLimitKey RateLimitKey => limitKey;

    /// <summary>How many connections use these limits.</summary>
    public int Connections { get; set; }

    /// <summary>When the last connection that used these limits was forgotten.</summary>
    public TimeSpan UnusedSince { get; set; }

    public bool MayOpen(TimeSpan now) => _lines.TryTake(1, now);

    public bool MayClientSend(int messages, bool isModest, TimeSpan now)
    {
        if (_messages.TryTake(messages, now) || (isModest && _spareMessages.TryTake(messages, now))) return true;
        if (now - TimeSpan.FromSeconds(1) > _tooMuchAt) _tooMuchSince = now;
        _tooMuchAt = now;
        return false;
    }

    public bool MaySendToClient(int bytes, bool isModest, TimeSpan now) =>
        _answers.TryBorrow(bytes, now) || (isModest && _spareAnswers.TryTake(bytes, now));

    /// <summary>Whether the client has sent too much for so long that its connection has to end. Until then its messages are only dropped: its machine may have hung for
    /// a moment, and reliable messages are repeated.</summary>
    public bool IsExceededTooLong(TimeSpan now) => now - _tooMuchSince > TimeToCalmDown;

    /// <summary>Marks a connection on which the player was in a room, so that it stays known for longer. Only the last few stay marked, since he could come and
    /// go all day.</summary>
    public void Remember(RelayConnection connection)
    {
        var most = 4 * limitKey.Players;
        connection.IsRemembered = true;
        _remembered.Enqueue(connection);
        if (_remembered.Count > most) _remembered.Dequeue().IsRemembered = false;
    }
}
