namespace Draskel.Online;

/// What one player may cost the relay, on all his lines together: more lines bring him no more.
internal sealed class Budget
{
    /// Whoever sends too much for so long doesn't just make up for a pause.
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(5);

    /// A game needs one, and a new one whenever it comes back.
    private readonly Allowance _lines = new(most: 20, perSecond: 1);

    /// A game sends up to 150 a second, and some 500 at once when it hands over a large frame.
    private readonly Allowance _messages = new(most: 4000, perSecond: 1000);

    private readonly Queue<RelayLine> _remembered = new();
    private TimeSpan _tooMuchSince, _tooMuchAt = TimeSpan.MinValue;

    /// The relay knows so many of his.
    public int Lines { get; set; }

    public bool MayOpen(TimeSpan now) => _lines.TryTake(1, now);

    public bool MaySay(int messages, TimeSpan now)
    {
        if (_messages.TryTake(messages, now)) return true;
        if (now - TimeSpan.FromSeconds(1) > _tooMuchAt) _tooMuchSince = now;
        _tooMuchAt = now;
        return false;
    }

    /// He may as well be a machine that hung: what is too much for a moment is only left out, and what is certain comes again.
    public bool GoesOn(TimeSpan now) => now - _tooMuchSince > Patience;

    /// He was in a room on it. Only the last few are: he could come and go all day.
    public void Remember(RelayLine line)
    {
        const int Most = 4;
        line.IsRemembered = true;
        _remembered.Enqueue(line);
        if (_remembered.Count > Most) _remembered.Dequeue().IsRemembered = false;
    }
}
