namespace Draskel.Trials.Sync;

/// <summary>The delays and losses of a simulated connection. Times are in milliseconds, one way.</summary>
public sealed record ConnectionQuality(int Latency, int Jitter, double Loss, int BlackoutEachMinute = 0)
{
    /// <summary>Nothing arrives sooner than this after it was sent.</summary>
    public TimeSpan Shortest => TimeSpan.FromMilliseconds(Math.Max(Latency - Jitter, 1));
}
