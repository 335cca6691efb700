namespace Draskel.Online;

/// What one player, or a network, may cost the relay on all lines together: more lines or keys bring nobody more.
internal sealed class RateLimits(RateLimitKey payer)
{
    /// By then all of it is there again.
    public static readonly TimeSpan TimeToFill = TimeSpan.FromSeconds(90);

    /// Whoever sends too much for so long doesn't just make up for a pause.
    private static readonly TimeSpan TimeToCalmDown = TimeSpan.FromSeconds(5);

    /// A game needs one, and a new one whenever it comes back.
    private readonly TokenBucket _lines = new(most: 20 * payer.Players, perSecond: payer.Players);

    /// A game sends up to 150 a second.
    private readonly TokenBucket _messages = new(most: 4000 * payer.Players, perSecond: 1000 * payer.Players);

    /// What goes to him, in bytes. A raid has 4,000 a second, and whoever comes late gets up to a megabyte at once. The sockets' library would say
    /// whatever he doesn't confirm thirty times a second.
    private readonly TokenBucket _answers = new(most: (4 << 20) * payer.Players, perSecond: 50_000 * payer.Players);

    // What is left of a network's for those who ask for no more than a game does, when somebody there has used up all others: he would throw out his
    // neighbours.
    private readonly TokenBucket _spareMessages = new(most: 2000 * (payer.Players - 1), perSecond: 800 * (payer.Players - 1));
    private readonly TokenBucket _spareAnswers = new(most: (1 << 18) * (payer.Players - 1), perSecond: 15_000 * (payer.Players - 1));

    private readonly Queue<RelayConnection> _remembered = new();
    private TimeSpan _tooMuchSince, _tooMuchAt = TimeSpan.MinValue;

    public RateLimitKey RateLimitKey => payer;

    /// The relay knows so many of his.
    public int Lines { get; set; }

    /// When the last one of them was forgotten.
    public TimeSpan UnusedSince { get; set; }

    public bool MayOpen(TimeSpan now) => _lines.TryTake(1, now);

    public bool MaySay(int messages, bool isModest, TimeSpan now)
    {
        if (_messages.TryTake(messages, now) || (isModest && _spareMessages.TryTake(messages, now))) return true;
        if (now - TimeSpan.FromSeconds(1) > _tooMuchAt) _tooMuchSince = now;
        _tooMuchAt = now;
        return false;
    }

    public bool MayHear(int bytes, bool isModest, TimeSpan now) => _answers.TryBorrow(bytes, now) || (isModest && _spareAnswers.TryTake(bytes, now));

    /// He may as well be a machine that hung: what is too much for a moment is only left out, and what is certain comes again.
    public bool GoesOn(TimeSpan now) => now - _tooMuchSince > TimeToCalmDown;

    /// He was in a room on it. Only the last few are: he could come and go all day.
    public void Remember(RelayConnection line)
    {
        var most = 4 * payer.Players;
        line.IsRemembered = true;
        _remembered.Enqueue(line);
        if (_remembered.Count > most) _remembered.Dequeue().IsRemembered = false;
    }
}
