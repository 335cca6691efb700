namespace Draskel.Backend;

/// Against spam: how often something may be done within some time.
internal sealed class Allowance(int count, TimeSpan within)
{
    private readonly Queue<DateTimeOffset> _taken = new();

    /// False: not again so soon.
    public bool Take(DateTimeOffset now)
    {
        // Long ago, or long ahead: then the clock was set back.
        while (_taken.TryPeek(out var first) && (now - first).Duration() >= within) _taken.Dequeue();
        if (_taken.Count >= count) return false;
        _taken.Enqueue(now);
        return true;
    }
}
