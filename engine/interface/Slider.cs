using Draskel.Engine.Drawing;
using Draskel.Engine.Widgets;

namespace Draskel.Engine;

public enum SliderLook
{
    /// <summary>A slider with a knob, which the player drags.</summary>
    Knob,

    /// <summary>Only shows its value, in the slider's colour. What was just lost stays for a moment as a pale piece.</summary>
    Bar,
}

/// <summary>A value between <c>Min</c> and <c>Max</c>.</summary>
public class Slider : Control, IPointerHandler
{
    private float _value, _before;
    private double _changedAt = double.NegativeInfinity;

    public float Min { get; set; }
    public float Max { get; set; } = 1;

    public SliderLook Look
    {
        get;
        set
        {
            field = value;
            TakesRing = value == SliderLook.Knob;
        }
    }

    /// <summary>Stays between Min and Max, in whatever order they are set.</summary>
    public float Value
    {
        get => MathF.Max(Min, MathF.Min(Max, _value));
        set
        {
            var old = Value;
            var share = Share;
            _value = float.IsNaN(value) ? Min : value;
            if (Value == old) return;
            _before = share;
            _changedAt = Clock.Now;
            Changed.Raise(Value);
        }
    }

    /// <summary>How full the slider is, from 0 to 1. If <c>Min</c> and <c>Max</c> are equal, it is full.</summary>
    public float Share => Max == Min ? 1 : (Value - Min) / (Max - Min);

    /// <summary>Also raised when code sets the value.</summary>
    public Notice<float> Changed { get; } = new();

    /// <summary>The left and right arrow keys move the value by a twentieth of the way from <c>Min</c> to <c>Max</c>.</summary>
    internal override bool Steer(System.Numerics.Vector2 way)
    {
        if (way.X != 0) Value += way.X * (Max - Min) / 20;
        return way.X != 0;
    }

    void IPointerHandler.Down(PointerEvent e) => Follow(e);
    void IPointerHandler.Drag(PointerEvent e) => Follow(e);
    void IPointerHandler.Up(PointerEvent? e) { }

    protected internal override void Paint(Painter paint, Rect area)
    {
        if (Look == SliderLook.Knob) PaintedSlider.Draw(paint, area, Share, NextState());
        else Bar.Draw(paint, area, Share, Tint, Bar.Ghost(_before, Share, (float)(Clock.Now - _changedAt)));
    }

    private void Follow(PointerEvent e)
    {
        if (Look != SliderLook.Knob || !Interactable || !Rectangle.ScreenToLocal(e.Position, out var place)) return;
        var size = Rectangle.Size;
        var share = PaintedSlider.ValueAt(new(0, 0, size.X, size.Y), place.X + size.X * Rectangle.Pivot.X);
        Value = Min + (Max - Min) * share;
    }
}
