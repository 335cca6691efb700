namespace Draskel.Online;

/// What whoever runs a server reads of things that happen to many, or again and again: a line of each kind once a minute at most. For any thread.
internal sealed class ThrottledLog(Action<string> write, TimeProvider time)
{
    private static readonly TimeSpan Pause = TimeSpan.FromMinutes(1);

    private readonly Dictionary<string, long> _told = [];

    /// What stands before the first colon is the line's kind, and never changes.
    public void Tell(string line)
    {
        var (kind, now) = (line.Split(':')[0], time.GetTimestamp());
        lock (_told)
        {
            if (_told.TryGetValue(kind, out var last) && time.GetElapsedTime(last, now) < Pause) return;
            _told[kind] = now;
        }

        write(line);
    }
}
