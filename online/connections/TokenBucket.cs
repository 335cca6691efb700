namespace Draskel.Online;

/// <summary>Limits how often something may happen. Each time takes tokens from the bucket, which slowly fills up again. So much is allowed at once, but little
/// for long.</summary>
internal sealed class TokenBucket(int most, double perSecond)
{
    /// <summary>Makes a full bucket of <c>most</c> tokens. An empty one is full again after the time <c>within</c>.</summary>
    public TokenBucket(int most, TimeSpan within) : this(most, most / within.TotalSeconds)
    {
    }

    private double _left = most;
    private TimeSpan _since;

    /// <summary>Takes <c>amount</c> tokens. False: fewer are left, and none is taken.</summary>
    public bool TryTake(int amount, TimeSpan now)
    {
        Refill(now);
        return amount <= _left && Take(amount);
    }

    /// <summary>Takes <c>amount</c> tokens even if fewer are left. False: none is left. While small amounts are asked for all the time, <c>TryTake</c> would
    /// never succeed for large ones.</summary>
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
