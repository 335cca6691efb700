using System.Numerics;
using Draskel.Engine.Display;
using Draskel.Engine.Rendering;

namespace Draskel.Engine;

/// Shows what is switched on: a window, or a picture for a file.
public interface IScreen
{
    FramePainter Painter { get; }

    void Draw();

    /// What was copied in any program. None where only the game itself has one.
    string? Clipboard { get => null; set { } }
}

/// The end of a frame. Without a screen everything runs as ever, unseen.
public static class Picture
{
    public static IScreen? Screen { get; set; }

    /// Holds for what is built from now on.
    public static Quality Quality { get; set; } = Quality.Full;

    /// Off while something covers all of the world: drawing it is most of the work.
    public static bool IsWorldSeen { get; set; } = true;

    /// Off while a page opens over the world: whatever is written there would shine through it.
    public static bool AreWordsSeen { get; set; } = true;

    /// Pixels of the world for each pixel of the window. The interface is always sharp.
    public static float Scale { get; set; } = 1;

    /// For what a screen will show when it opens: a dozen new pictures at once would make the player wait.
    public static void Foresee(string picture, Vector2 size)
    {
        var pixels = Vector2.Round(size * Canvas.Scale);
        Screen?.Painter.Foresee(picture, (int)pixels.X, (int)pixels.Y);
    }

    /// Call it before anything changes. Fingers already meet what comes. Covered: nothing of the world is seen now, and nobody has to draw it.
    public static void Dissolve(float seconds, bool isCovered = false)
    {
        var isSeen = IsWorldSeen;
        IsWorldSeen &= !isCovered;
        Screen?.Painter.Dissolve(seconds);
        IsWorldSeen = isSeen;
    }

    /// Something is pressed, which may open a page.
    internal static void Remember() => Screen?.Painter.Remember();

    internal static void Draw()
    {
        Particles.Step();
        Screen?.Draw();
    }

    internal static void Copy(RenderTexture picture) => Screen?.Painter.Copy(picture);
}
