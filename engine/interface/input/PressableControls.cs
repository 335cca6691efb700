using System.Numerics;

namespace Draskel.Engine;

/// <summary>What a finger could press now. Keys press nothing else.</summary>
internal static class PressableControls
{
    /// <summary>The points of a control at which a press is tried, as shares of the control's size. There are several, since something small may cover the
    /// middle.</summary>
    private static readonly Vector2[] Spots =
    [
        new(.5f, .5f), new(.05f, .05f), new(.95f, .95f), new(.05f, .95f), new(.95f, .05f), new(.5f, .95f), new(.5f, .05f),
    ];

    /// <summary>Whether a finger could press the control, and at which pixel.</summary>
    public static bool Has(Control control, out Vector2 at)
    {
        foreach (var spot in Spots)
        {
            at = PixelOf(control.Rectangle, spot);
            if (IsInWindow(at) && PointerDispatcher.TargetAt(at) == control) return true;
        }
        at = default;
        return false;
    }

    /// <summary>Whether a finger could move the list that contains the control. If so, a control that no finger can press is only scrolled out of
    /// sight.</summary>
    public static bool HasListOf(Control control)
    {
        if (ListOf(control) is not { } list) return false;
        foreach (var spot in Spots)
            if (UiHits.Front(PixelOf(list.Viewport, spot)) is { } front && (front == list.Viewport || front.IsBelow(list.Viewport)))
                return true;
        return false;
    }

    public static ScrollArea? ListOf(Control control) => control.Node.Parent?.InParents<ScrollArea>();

    /// <summary>All controls to which the ring may go, from the front to the rear.</summary>
    public static void Collect(List<Control> controls)
    {
        controls.Clear();
        using var walk = CanvasWalk.Go();
        for (var i = walk.Shown.Length - 1; i >= 0; i--)
            if (walk.Shown[i] is { Graphic: Control { TakesRing: true, Interactable: true } control, Around.Alpha: > 0 })
                controls.Add(control);
    }

    /// <summary>The control's lower left and upper right corners, in pixels.</summary>
    public static (Vector2 From, Vector2 To) AreaOf(Control control)
    {
        Vector2 one = PixelOf(control.Rectangle, Vector2.Zero), other = PixelOf(control.Rectangle, Vector2.One);
        return (Vector2.Min(one, other), Vector2.Max(one, other));
    }

    /// <summary>Whether a pixel lies in the window. A control that stands in the world may lie outside of it, where no screen could cover it.</summary>
    private static bool IsInWindow(Vector2 pixel) =>
        pixel.X >= 0 && pixel.X < Device.Window.X && pixel.Y >= 0 && pixel.Y < Device.Window.Y;

    private static Vector2 PixelOf(UiRect rect, Vector2 share) =>
        Vector2.Transform((share - rect.Pivot) * rect.Size, UiCamera.ToPixels(rect, rect.InWorld));
}
