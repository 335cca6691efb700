namespace Draskel.Engine;

/// What a routine waits for.
public readonly struct Wait
{
    internal enum Kind { Frame, EndOfFrame, Seconds, Until, For }

    internal Kind What { get; private init; }
    internal float Length { get; private init; }
    internal Func<bool>? Condition { get; private init; }
    internal Routine? Routine { get; private init; }

    /// Until the next frame.
    public static Wait Frame => default;

    /// Until this frame is laid out, just before it is drawn. At most one of these ends in a frame for each routine.
    public static Wait EndOfFrame => new() { What = Kind.EndOfFrame };

    /// At least until the next frame.
    public static Wait Seconds(float seconds) => new() { What = Kind.Seconds, Length = seconds };

    /// The condition is tested once a frame.
    public static Wait Until(Func<bool> condition) => new() { What = Kind.Until, Condition = condition };

    public static Wait For(Routine routine) => new() { What = Kind.For, Routine = routine };
}
