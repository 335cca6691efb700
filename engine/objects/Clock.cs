namespace Draskel.Engine;

public static class Clock
{
    // The longest time that a frame counts for, in seconds. A local session simulates no more than this in a frame, so that tweens and the simulation lose the
    // same time.
    private const float MostDelta = 5f / 60;

    /// <summary>The sum of <c>Delta</c> over all frames so far, in seconds.</summary>
    public static float Time => (float)Now;

    /// <summary>Length of this frame, at most five ticks.</summary>
    public static float Delta { get; private set; }

    /// <summary>Length of this frame, however long it was.</summary>
    internal static float TrueDelta { get; private set; }

    /// <summary>Real seconds since the program started, pauses and stutters included.</summary>
    public static double SinceStart { get; private set; }
    public static long Frame { get; private set; }

    /// <summary>Like <c>Time</c>, but still exact after a day.</summary>
    internal static double Now { get; private set; }

    internal static void Reset()
    {
        Now = 0;
        Delta = 0;
        TrueDelta = 0;
        SinceStart = 0;
        Frame = 0;
    }

    internal static void Advance(float seconds)
    {
        TrueDelta = Math.Max(seconds, 0);
        Delta = Math.Min(TrueDelta, MostDelta);
        Now += Delta;
        SinceStart += seconds;
        Frame++;
    }
}
