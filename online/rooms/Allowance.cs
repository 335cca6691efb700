namespace Draskel.Online;

/// What a member may ask of all others: much at once, little for long.
internal sealed class Allowance(int most, int perSecond)
{
    private double _left = most;
    private TimeSpan _since;

    /// False, and nothing taken, when there isn't so much left.
    public bool TryTake(int amount, TimeSpan now)
    {
        _left = Math.Min(most, _left + (Math.Max((now - _since).TotalSeconds, 0) * perSecond));
        _since = now;
        if (amount > _left) return false;
        _left -= amount;
        return true;
    }
}
