namespace Draskel.Trials.Sync;

/// The delays and losses of a simulated connection. Times are in milliseconds, one way.
public sealed record ConnectionQuality(int Latency, int Jitter, double Loss, int BlackoutEachMinute = 0)
{
    /// Nothing arrives sooner than this after it was sent.
    public TimeSpan Shortest => TimeSpan.FromMilliseconds(Math.Max(Latency - Jitter, 1));
}
