using System.Numerics;

namespace Draskel.Engine;

/// Takes each press of a key to the front-most button that hears it and that a finger could press too.
static class KeyPresses
{
    static readonly CanvasWalk walk = new();

    /// Places of a button that are tried, as shares of its size: something small may lie on its middle.
    static readonly Vector2[] spots =
    [
        new(.5f, .5f), new(.05f, .05f), new(.95f, .95f), new(.05f, .95f), new(.95f, .05f), new(.5f, .95f), new(.5f, .05f),
    ];

    public static void Step(WindowInput input)
    {
        foreach (var key in input.Keys)
            if (Keys.Down(key) && Hearer(key, out var at) is { } button)
            {
                Keys.Use(key);
                Pointer.Press(key, button, at);
            }
    }

    /// Whether a press would come to it, and where.
    public static bool IsReached(Control control, out Vector2 at)
    {
        var rect = control.Rectangle;
        var (size, toPixels) = (rect.Size, UiCamera.ToPixels(rect, rect.InWorld));
        foreach (var spot in spots)
        {
            at = Vector2.Transform((spot - rect.Pivot) * size, toPixels);
            if (Pointer.TargetAt(at) == control) return true;
        }
        at = default;
        return false;
    }

    static Button? Hearer(Key key, out Vector2 at)
    {
        at = default;
        walk.Go();
        for (var i = walk.Sheets.Length - 1; i >= 0; i--)
        {
            var shown = walk.Sheets[i].Shown;
            for (var k = shown.Count - 1; k >= 0; k--)
                if (shown[k].Graphic is Button button && button.Hears(key) && IsReached(button, out at)) return button;
        }
        return null;
    }
}
