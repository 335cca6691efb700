namespace Draskel.Online;

/// <summary>A log for things that happen to many players, or again and again: at most one line of each kind a minute. For any thread.</summary>
internal sealed class ThrottledLog(Action<string> write, TimeProvider time)
{
    private static readonly TimeSpan Pause = TimeSpan.FromMinutes(1);

    private readonly Dictionary<string, long> _told = [];

    /// <summary><c>line</c>: the text before the first colon is its kind, and never changes.</summary>
    public void Write(string line)
    {
        var kind = line.Split(':')[0];
        var now = time.GetTimestamp();
        lock (_told)
        {
            if (_told.TryGetValue(kind, out var last) && time.GetElapsedTime(last, now) < Pause) return;
            _told[kind] = now;
        }

        write(line);
    }
}
