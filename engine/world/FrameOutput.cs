using System.Numerics;
using Draskel.Engine.Display;
using Draskel.Engine.Rendering;

namespace Draskel.Engine;

/// <summary>Something on which frames are drawn: a window, or a picture for a file.</summary>
public interface IFrameDisplay
{
    FramePainter Painter { get; }

    void Draw();

    /// <summary>The text that was copied in any program. Null: only the game itself has a clipboard.</summary>
    string? Clipboard { get => null; set { } }
}

/// <summary>Draws what the player sees at the end of each frame. Without a screen, the game runs as usual, but unseen.</summary>
public static class FrameOutput
{
    public static IFrameDisplay? Screen { get; set; }

    /// <summary>How good the picture is. What was built before a change mostly keeps its old quality.</summary>
    public static Quality Quality { get; set; } = Quality.Full;

    /// <summary>False while something covers all of the world. The world isn't drawn then, which saves most of the work.</summary>
    public static bool IsWorldSeen { get; set; } = true;

    /// <summary>False while a page such as that of a new level lies over the world: texts in the world would shine through it.</summary>
    public static bool AreWordsSeen { get; set; } = true;

    /// <summary>The width and height of the world's picture, as a factor of the window's. The interface is always sharp.</summary>
    public static float Scale { get; set; } = 1;

    /// <summary>Asks for a picture that a screen will show when it opens: a dozen new pictures at once would make the player wait.</summary>
    public static void Preload(string picture, Vector2 size)
    {
        var pixels = Vector2.Round(size * Canvas.Scale);
        Screen?.Painter.Preload(picture, (int)pixels.X, (int)pixels.Y);
    }

    /// <summary>Fades from the current picture to the next ones. Call it before anything changes. During the fade, fingers already press what the next pictures
    /// show. <c>isCovered</c>: nothing of the world is seen now, so it needn't be drawn.</summary>
    public static void Dissolve(float seconds, bool isCovered = false)
    {
        var isSeen = IsWorldSeen;
        IsWorldSeen &= !isCovered;
        Screen?.Painter.Dissolve(seconds);
        IsWorldSeen = isSeen;
    }

    /// <summary>Lets <c>Dissolve</c> fade from the next picture. Call it when something is pressed, since that may open a page.</summary>
    internal static void Remember() => Screen?.Painter.Remember();

    internal static void Draw()
    {
        Particles.Step();
        Screen?.Draw();
    }

    internal static void Copy(RenderTexture picture) => Screen?.Painter.Copy(picture);
}
