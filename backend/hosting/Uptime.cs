namespace Draskel.Backend;

internal static class Uptime
{
    /// For ages and limits. The time of day can be set back, and all would wait until it is the same again.
    public static TimeSpan SinceStart(this TimeProvider clock) => clock.GetElapsedTime(0);
}
