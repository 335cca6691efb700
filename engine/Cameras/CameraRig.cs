namespace Draskel.Engine;

/// Moves the game's camera between virtual ones.
public static class CameraRig
{
    /// Zero cuts.
    public static float BlendSeconds { get; set; }
    public static TargetGroup Group { get; set; } = null!;
    public static Camera Game { get; set; } = null!;

    /// A copy of the next world picture, at least 1 x 1. Free the last one.
    public static RenderTexture SnapShot(int width, int height) => new(Math.Max(1, width), Math.Max(1, height));

    internal static void Step() { }
}
