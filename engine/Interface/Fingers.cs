using System.Numerics;

namespace Draskel.Engine;

/// A finger on the screen. The left mouse button is number -1, the right one -2.
public sealed class Finger
{
    public int Index { get; internal set; }
    public int TapCount { get; internal set; }

    /// In pixels from the bottom left.
    public Vector2 Position { get; internal set; }

    /// Movement in this frame, as if the window were 1920 pixels wide.
    public Vector2 ScaledDelta { get; internal set; }
    public bool Active { get; internal set; }
    public bool WentDown { get; internal set; }

    /// Over the interface now, or when it went down.
    public bool OverUi { get; internal set; }

    /// In steps of 20 pixels of a window with 1080 lines.
    public float DistanceFromStart { get; internal set; }
}

public static class Fingers
{
    public static IReadOnlyList<Finger> All => [];

    /// Real touches only, without the mouse.
    public static int TouchCount => 0;

    public static Notice<Finger> Updated { get; } = new();
    public static Notice<Finger> Tapped { get; } = new();
    public static Notice<Finger> Lifted { get; } = new();
    public static Notice<Finger> Held { get; } = new();

    internal static void Step(Input input) { }
}
