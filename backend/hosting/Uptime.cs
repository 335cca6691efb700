namespace Draskel.Backend;

internal static class Uptime
{
    /// <summary>How long this clock has run, for ages and limits. The time of day can be set back, and then everything would wait until it is as late again.</summary>
    public static TimeSpan SinceStart(this TimeProvider clock) => clock.GetElapsedTime(0);
}
