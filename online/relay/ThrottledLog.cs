namespace Draskel.Online;

/// <summary>A log for things that happen to many players, or again and again: at most one line of each kind a minute. For any thread.</summary>
internal sealed class ThrottledLog(Action<string> write, TimeProvider time)
{
    private static readonly TimeSpan Pause = TimeSpan.FromMinutes(1);

    private readonly Dictionary<string, long> _told = [];

    /// <summary>Writes a line, unless one of the same kind was written less than a minute ago. The text before the first colon is the line's kind, so it must
    /// always be the same.</summary>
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
