namespace Draskel.Engine;

/// What a routine waits for.
public readonly struct Wait
{
    /// Until the next frame.
    public static Wait Frame => default;

    /// Until this frame is laid out, just before it is drawn.
    public static Wait EndOfFrame => default;

    /// At least until the next frame.
    public static Wait Seconds(float seconds) => default;

    /// Tested once a frame.
    public static Wait Until(Func<bool> condition) => default;
    public static Wait For(Routine routine) => default;
}

/// Steps that are spread over frames. Ends with its node's activity.
public sealed class Routine
{
    public bool Done { get; internal set; }
}

static class Routines
{
    public static void Step() { }

    /// Goes round until nobody waits for the end of the frame, with layout again if something changed.
    public static void EndFrame() { }
}

/// Delayed calls, kept by their method and object.
static class Invocations
{
    public static void Step() { }
}
