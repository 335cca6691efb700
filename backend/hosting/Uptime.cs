namespace Draskel.Backend;

internal static class Uptime
{
    /// <summary>How long the clock has run. Ages and limits are measured with it, and not with the time of day: if that is set back by an hour, they would last
    /// an hour longer.</summary>
    public static TimeSpan SinceStart(this TimeProvider clock) => clock.GetElapsedTime(0);
}
