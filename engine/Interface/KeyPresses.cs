using System.Numerics;

namespace Draskel.Engine;

/// Takes each press of a key to the front-most button that hears it and that a finger could press too.
static class KeyPresses
{
    static readonly CanvasWalk walk = new();

    public static void Step(WindowInput input)
    {
        foreach (var key in input.Keys)
        {
            if (!Keys.Down(key) || Hearer(key, out var at) is not { } button) continue;
            Keys.Use(key);
            if (Keys.MoveRing) FocusRing.Show();
            Pointer.Press(key, button, at);
        }
    }

    static Button? Hearer(Key key, out Vector2 at)
    {
        walk.Go();
        for (var i = walk.Sheets.Length - 1; i >= 0; i--)
        {
            var shown = walk.Sheets[i].Shown;
            for (var k = shown.Count - 1; k >= 0; k--)
                if (shown[k].Graphic is Button button && button.Hears(key) && Reach.Has(button, out at)) return button;
        }
        at = default;
        return null;
    }
}
