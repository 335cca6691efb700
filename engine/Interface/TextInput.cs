using Draskel.Engine.Drawing;
using Draskel.Engine.Widgets;

namespace Draskel.Engine;

/// One line to be typed. A press gives it the focus; Enter, Escape or a press elsewhere ends the editing.
public class TextInput : Control
{
    static long typedIn = -1;

    int caret;
    double typedAt;

    public string Value
    {
        get;
        set
        {
            value ??= "";
            if (value == field) return;
            field = value;
            caret = Math.Min(caret, value.Length);
            Changed.Raise(value);
        }
    } = "";

    /// Shown while it is empty.
    public string Hint { get; set; } = "";
    public int MostLetters { get; set; } = int.MaxValue;

    /// Also raised when code sets the value.
    public Notice<string> Changed { get; } = new();
    public Notice<string> EndEdit { get; } = new();

    /// The one that gets what is typed.
    internal static TextInput? Focused { get; private set; }

    /// Also in the frame in which Enter has ended it: that must not start the game as well.
    internal static bool HasKeys => Focused != null || typedIn == Clock.Frame;

    private protected override bool IsFocused => Focused == this;

    public override void Press(PointerEvent e)
    {
        if (!Interactable) return;
        Focused = this;
        caret = CaretAt(e);
        typedAt = Clock.Now;
    }

    /// Takes the focus away from whoever has it.
    internal static void EndFocus()
    {
        if (Focused is not { } input) return;
        Focused = null;
        input.EndEdit.Raise(input.Value);
    }

    internal override void SwitchedOff()
    {
        base.SwitchedOff();
        if (IsFocused) EndFocus();
    }

    internal void Type(WindowInput input)
    {
        typedIn = Clock.Frame;
        if (input.Typed.Count > 0) Insert(string.Concat(input.Typed));
        if (Keys.IsDown(Key.Control) && Keys.Strikes(Key.V)) Insert(Device.Clipboard);
        if (Keys.IsDown(Key.Control) && Keys.Strikes(Key.C)) Device.Clipboard = Value;
        if (Keys.Strikes(Key.Left)) Move(caret - 1);
        if (Keys.Strikes(Key.Right)) Move(caret + 1);
        if (Keys.Strikes(Key.Home)) Move(0);
        if (Keys.Strikes(Key.End)) Move(Value.Length);
        if (Keys.Strikes(Key.Backspace)) Remove(caret - 1);
        if (Keys.Strikes(Key.Delete)) Remove(caret);
        if (Keys.Strikes(Key.Enter) || Keys.Strikes(Key.Escape)) EndFocus();
    }

    protected internal override void Paint(Painter paint, Rect area) =>
        TextField.Draw(paint, area, Value, Hint, caret, (float)(Clock.Now - typedAt), NextState());

    void Insert(string text)
    {
        text = string.Concat(text.Where(letter => !char.IsControl(letter)));
        text = text[..Math.Clamp(MostLetters - Value.Length, 0, text.Length)];
        if (text.Length == 0) return;
        var at = caret;
        Value = Value.Insert(at, text);
        Move(at + text.Length);
    }

    void Remove(int at)
    {
        if (at < 0 || at >= Value.Length) return;
        Value = Value.Remove(at, 1);
        Move(at);
    }

    void Move(int to)
    {
        caret = Math.Clamp(to, 0, Value.Length);
        typedAt = Clock.Now;
    }

    int CaretAt(PointerEvent e)
    {
        if (!Rectangle.ScreenToLocal(e.Position, out var place)) return Value.Length;
        return TextField.CaretAt(Value, caret, Rectangle.Size.X, place.X + Rectangle.Size.X * Rectangle.Pivot.X);
    }
}
