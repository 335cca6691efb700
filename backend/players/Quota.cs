namespace Draskel.Backend;

/// Against spam: how often something may be done within some time.
internal sealed class Quota(int count, TimeSpan within)
{
    private readonly Queue<TimeSpan> _taken = new();

    /// False: not again so soon.
    public bool Take(TimeSpan now)
    {
        while (_taken.TryPeek(out var first) && now - first >= within) _taken.Dequeue();
        if (_taken.Count >= count) return false;
        _taken.Enqueue(now);
        return true;
    }
}
