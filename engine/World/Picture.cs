using System.Numerics;
using Draskel.Engine.Display;
using Draskel.Engine.Rendering;

namespace Draskel.Engine;

/// Shows what is switched on: a window, or a picture for a file.
public interface IScreen
{
    FramePainter Painter { get; }

    void Draw();

    /// The text that was copied in any program. Null: only the game itself has a clipboard.
    string? Clipboard { get => null; set { } }
}

/// The end of a frame. Without a screen everything runs as ever, unseen.
public static class Picture
{
    public static IScreen? Screen { get; set; }

    /// Holds for what is built from now on.
    public static Quality Quality { get; set; } = Quality.Full;

    /// False while something covers all of the world: drawing it is most of the work.
    public static bool IsWorldSeen { get; set; } = true;

    /// False while a page opens over the world: whatever is written there would shine through it.
    public static bool AreWordsSeen { get; set; } = true;

    /// Pixels of the world for each pixel of the window. The interface is always sharp.
    public static float Scale { get; set; } = 1;

    /// Asks for a picture that a screen will show when it opens: a dozen new pictures at once would make the player wait.
    public static void Preload(string picture, Vector2 size)
    {
        var pixels = Vector2.Round(size * Canvas.Scale);
        Screen?.Painter.Preload(picture, (int)pixels.X, (int)pixels.Y);
    }

    /// Fades from the present picture to those that come. Call it before anything changes. Fingers already touch what comes.
    /// `isCovered`: nothing of the world is seen now, so it needn't be drawn.
    public static void Dissolve(float seconds, bool isCovered = false)
    {
        var isSeen = IsWorldSeen;
        IsWorldSeen &= !isCovered;
        Screen?.Painter.Dissolve(seconds);
        IsWorldSeen = isSeen;
    }

    /// Call it when something is pressed, which may open a page.
    internal static void Remember() => Screen?.Painter.Remember();

    internal static void Draw()
    {
        Particles.Step();
        Screen?.Draw();
    }

    internal static void Copy(RenderTexture picture) => Screen?.Painter.Copy(picture);
}
