using System.Numerics;
using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;

namespace Draskel.Engine;

/// <summary>Rich text: b, i, color, size and sprite tags; tags left open end with the text.</summary>
public class Text : Graphic
{
    private static List<Text> _changed = [], _notified = [];

    private bool _isChanged;
    private (string Value, TextStyle Style, float Room, Vector2 Size) _measured;

    public Text() => Color = Theme.Text;

    public string Value
    {
        get;
        set
        {
            value ??= "";
            if (value == field) return;
            field = value;
            Resized();
            NoteChange();
        }
    } = "";

    public TextStyle Style
    {
        get;
        set
        {
            if (value == field) return;
            field = value;
            Resized();
        }
    } = Theme.Label;

    /// <summary>The height of a line; capitals are 0.6 of it.</summary>
    public float FontSize { get => Style.Size; set => Style = Style with { Size = value }; }

    /// <summary>Where in its rectangle the text stands, such as Corner.Left.</summary>
    public Vector2 Align { get; set; } = Corner.Middle;

    /// <summary>Whether the text goes on in a new line where the rectangle ends.</summary>
    public bool Wraps { get; set; } = true;

    public TextGradient? Gradient { get; set; }
    public bool GradientOn { get; set; }

    /// <summary>How many letters and icons the text has, without its tags.</summary>
    public int CharacterCount => RichText.Count(Value);
    public int MaxVisible { get; set; } = int.MaxValue;

    /// <summary>Raised when a text's content has changed or the text was activated, but not when its colour or the number of visible letters changes.</summary>
    public static Notice<Text> Changed { get; } = new();

    /// <summary>The room that the text takes. If <c>Wraps</c> is true, its lines are broken to the width of its rectangle.</summary>
    public Vector2 NaturalSize => SizeIn(Wraps && Node is UiRect rect ? rect.Size.X : float.PositiveInfinity);

    internal override void SwitchedOn() => NoteChange();

    internal static void RaiseChanged()
    {
        if (_changed.Count == 0) return;
        (_changed, _notified) = (_notified, _changed);
        foreach (var text in _notified)
        {
            text._isChanged = false;
            if (text.IsOn) Changed.Raise(text);
        }
        _notified.Clear();
    }

    internal static void Reset()
    {
        foreach (var text in _changed) text._isChanged = false;
        _changed.Clear();
        Changed.Clear();
    }

    protected internal override void Paint(Painter paint, Rect area)
    {
        if (Value.Length == 0) return;
        var color = GradientOn && Gradient is { } gradient ? new Ramp(gradient.Top, gradient.Bottom) : (Ramp)Tint;
        var size = SizeIn(Wraps ? area.Width : float.PositiveInfinity);
        var top = area.Y + (area.Height - size.Y) * (1 - Align.Y);
        if (!Wraps) area = area with { X = area.X + (area.Width - size.X) * Align.X, Width = size.X + 1 };
        paint.Paragraph(Style, Value, area with { Y = top }, color, (Align)(2 * Align.X), MaxVisible);
    }

    protected internal override void CopyFrom(Component original)
    {
        base.CopyFrom(original);
        if (original is Text text) (Value, Style) = (text.Value, text.Style);
    }

    private Vector2 SizeIn(float room)
    {
        if (_measured.Value != Value || _measured.Style != Style || _measured.Room != room)
            _measured = (Value, Style, room, TextMeasure.Size(Style, Value, room));
        return _measured.Size;
    }

    private void Resized()
    {
        if (Node is UiRect { Arrangers: > 0 } rect) Layout.Add(rect);
    }

    private void NoteChange()
    {
        if (_isChanged || !IsOn) return;
        _isChanged = true;
        _changed.Add(this);
    }
}
