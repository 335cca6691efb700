namespace Draskel.Engine;

public static class Clock
{
    // At most what a session simulates in one frame, so that tweens and the simulation lose the same time.
    const float MostDelta = 5f / 60;

    /// Seconds that have passed in frames.
    public static float Time => (float)Now;

    /// Length of this frame, at most five ticks.
    public static float Delta { get; private set; }

    /// Real seconds since the program started, pauses and stutters included.
    public static double SinceStart { get; private set; }
    public static long Frame { get; private set; }

    /// Time, still exact after a day.
    internal static double Now { get; private set; }

    internal static void Reset()
    {
        Now = 0;
        Delta = 0;
        SinceStart = 0;
        Frame = 0;
    }

    internal static void Advance(float seconds)
    {
        Delta = Math.Clamp(seconds, 0, MostDelta);
        Now += Delta;
        SinceStart += seconds;
        Frame++;
    }
}
