namespace Draskel.Online;

/// A token bucket: allows much at once, and little for long.
internal sealed class TokenBucket(int most, double perSecond)
{
    /// Allows `most` within that time.
    public TokenBucket(int most, TimeSpan within) : this(most, most / within.TotalSeconds)
    {
    }

    private double _left = most;
    private TimeSpan _since;

    /// False: there isn't so much left, and nothing is taken.
    public bool TryTake(int amount, TimeSpan now)
    {
        Refill(now);
        return amount <= _left && Take(amount);
    }

    /// Takes the amount even if less is left. False: nothing is left. Where small amounts
    /// are asked for all the time, `TryTake` would leave nothing for large ones.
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
