namespace Draskel.Engine;

/// <summary>What a routine waits for.</summary>
public readonly struct Wait
{
    internal enum Kind { Frame, EndOfFrame, Seconds, Until, For }

    internal Kind What { get; private init; }
    internal float Length { get; private init; }
    internal Func<bool>? Condition { get; private init; }
    internal Coroutine? Routine { get; private init; }

    /// <summary>Until the next frame.</summary>
    public static Wait Frame => default;

    /// <summary>Until this frame is laid out, just before it is drawn. If a routine waits for this twice in a row, the second wait ends in the next
    /// frame.</summary>
    public static Wait EndOfFrame => new() { What = Kind.EndOfFrame };

    /// <summary>However short the time is, the routine goes on in the next frame at the earliest.</summary>
    public static Wait Seconds(float seconds) => new() { What = Kind.Seconds, Length = seconds };

    /// <summary>The condition is tested once a frame.</summary>
    public static Wait Until(Func<bool> condition) => new() { What = Kind.Until, Condition = condition };

    public static Wait For(Coroutine routine) => new() { What = Kind.For, Routine = routine };
}
