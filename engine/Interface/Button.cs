using System.Numerics;
using Draskel.Engine.Drawing;
using Draskel.Engine.Widgets;

namespace Draskel.Engine;

/// Clicked when a finger goes down and up on it. What lies on it moves with its face.
/// Without style, caption and icon it is only a place to press.
public class Button : Control
{
    public SceneEvent Clicked { get; } = new();

    public ButtonStyle? Style { get; set; }
    public string Caption { get; set; } = "";

    /// One of Icon's constants, before the caption.
    public int Icon { get; set; }

    /// Names the key that does the same, for players who use one.
    public string? Key { get; set; }

    public override void Click(PointerEvent e)
    {
        if (Interactable) Clicked.Raise();
    }

    internal override Vector2 ContentShift => IsVisible ? new(0, PaintedButton.ContentShift(State)) : default;

    protected internal override void Paint(Painter paint, Rect area)
    {
        var state = NextState();
        if (!IsVisible) return;
        var style = Style ?? ButtonStyle.Second;
        if (Caption.Length > 0) PaintedButton.Draw(paint, area, Caption, state, style, Icon, Pointer.IsTouch ? null : Key);
        else if (Icon != 0) PaintedButton.DrawIcon(paint, area, Icon, state, style);
        else PaintedButton.Face(paint, area, style.In(state), state);
    }

    bool IsVisible => Style != null || Caption.Length > 0 || Icon != 0;
}
