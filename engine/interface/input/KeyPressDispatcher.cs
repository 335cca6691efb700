using System.Numerics;

namespace Draskel.Engine;

/// <summary>Takes each press of a key to the front-most button that hears it and that a finger could press too.</summary>
internal static class KeyPressDispatcher
{
    public static void Step(WindowInput input)
    {
        foreach (var key in input.Keys)
        {
            if (!Keys.Down(key) || Hearer(key, out var at) is not { } button) continue;
            Keys.Use(key);
            if (Keys.MoveRing) FocusRing.Show();
            PointerDispatcher.Press(key, button, at);
        }
    }

    private static Button? Hearer(Key key, out Vector2 at)
    {
        using var walk = CanvasWalk.Go();
        for (var i = walk.Shown.Length - 1; i >= 0; i--)
            if (walk.Shown[i].Graphic is Button button && button.Hears(key) && PressableControls.Has(button, out at)) return button;
        at = default;
        return null;
    }
}
