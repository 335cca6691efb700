namespace Draskel.Online;

/// What somebody may ask of all others: much at once, little for long.
internal sealed class TokenBucket(int most, double perSecond)
{
    /// So often within that time.
    public TokenBucket(int most, TimeSpan within) : this(most, most / within.TotalSeconds)
    {
    }

    private double _left = most;
    private TimeSpan _since;

    /// False, and nothing taken, when there isn't so much left.
    public bool TryTake(int amount, TimeSpan now)
    {
        Refill(now);
        return amount <= _left && Take(amount);
    }

    /// False only when nothing is left. Where much is asked for all the time, small amounts would else leave nothing for large ones.
    public bool TryBorrow(int amount, TimeSpan now)
    {
        Refill(now);
        return _left > 0 && Take(amount);
    }

    private void Refill(TimeSpan now)
    {
        _left = Math.Min(most, _left + (Math.Max((now - _since).TotalSeconds, 0) * perSecond));
        _since = now;
    }

    private bool Take(int amount)
    {
        _left -= amount;
        return true;
    }
}
