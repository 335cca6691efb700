/*
 * Puts rectangles on a screen and plays the mouse for the tests derived from it, running a frame
 * after each change of input so that the engine notices it.
 */
using System.Numerics;

namespace Draskel.Engine.Tests.Interface;

/// <summary>A screen in a window of 1920 x 1080 pixels, and a mouse.</summary>
public abstract class ScreenTest : FrameTest
{
    protected static UiRect OnScreen(params UiRect[] shown)
    {
        var screen = new UiRect("Screen") { new Canvas() };
        foreach (var rect in shown) screen.Add(rect);
        Scenes.Add(screen);
        return screen;
    }

    /// <summary>
    /// The button stays down until Lift, so a MoveTo in between is a drag.
    /// </summary>
    protected void Press(Vector2 at)
    {
        Input.Mouse = at;
        Input.LeftButton = true;
        Frame();
    }

    protected void MoveTo(Vector2 at)
    {
        Input.Mouse = at;
        Frame();
    }

    protected void Lift()
    {
        Input.LeftButton = false;
        Frame();
    }

    protected void Click(Vector2 at)
    {
        Press(at);
        Lift();
    }

    /// <summary>
    /// Corners 0 and 2 lie opposite each other, so this also holds for turned rectangles.
    /// </summary>
    protected static Vector2 MiddleOf(UiRect rect)
    {
        var corners = rect.Corners();
        return UiCamera.ToScreen((corners[0] + corners[2]) / 2);
    }

    protected static string[] HitsAt(Vector2 screen) => [.. UiHits.At(screen).Select(hit => hit.Name)];
}
