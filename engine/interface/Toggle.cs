using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Engine;

/// <summary>A switch that is on or off. It is drawn in its own size at the right of its rectangle, so that a whole row can be pressed.</summary>
public class Toggle : Control
{
    private float _shown = -1;

    public bool On
    {
        get;
        set
        {
            if (value == field) return;
            field = value;
            Changed.Raise(value);
        }
    }

    /// <summary>Also raised when code sets it.</summary>
    public Notice<bool> Changed { get; } = new();

    public override void Click(PointerEvent e)
    {
        if (Interactable) On = !On;
    }

    internal override void SwitchedOn() => _shown = On ? 1 : 0;

    protected internal override void Paint(Painter paint, Rect area)
    {
        _shown = Math.Clamp(_shown + (On ? Clock.Delta : -Clock.Delta) / MotionTimes.Hover, 0, 1);
        const float width = PaintedToggle.Width, height = PaintedToggle.Height;
        var place = new Rect(area.Right - width, area.Centre.Y - height / 2, width, height);
        PaintedToggle.Draw(paint, place, _shown, NextState());
    }
}
