namespace Draskel.Engine;

/// Values that move by themselves. They run on inactive nodes too, and end silently with a destroyed one.
public static class Tweens
{
    /// Numbers, whole numbers (cut), vectors, rotations (the short way) and colours.
    public static Tween To<T>(object? target, Func<T> get, Action<T> set, T end, float seconds) => new();

    /// Belongs to no object: test what you touch.
    public static Tween Call(float seconds, Action action) => new();
    public static Sequence Sequence() => new();

    /// Complete: values jump to their ends and the callbacks that remain run at once.
    public static void Kill(object target, bool complete = false) { }

    /// Answers how many there were, calls included.
    public static int KillAll() => 0;

    internal static void Step() { }
}
