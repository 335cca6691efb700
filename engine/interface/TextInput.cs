using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Engine;

/// <summary>A text field with one line. A press gives it the focus, and a second one sets the caret. Enter, Tab or a press elsewhere ends the editing, and
/// Escape undoes it.</summary>
public class TextInput : Control
{
    private static long _typedIn = -1;

    private int _caret;
    private double _typedAt;
    private string _before = "";

    // Whether the next letter replaces the whole text.
    private bool _isMarked;

    public string Value
    {
        get;
        set
        {
            value ??= "";
            if (value == field) return;
            field = value;
            _caret = Math.Min(_caret, value.Length);
            Changed.Raise(value);
        }
    } = "";

    /// <summary>Shown while it is empty.</summary>
    public string Hint { get; set; } = "";

    /// <summary>At most how many letters the player can write. Without a limit, a large text that is pasted by mistake would take seconds for each
    /// frame.</summary>
    public int MostLetters { get; set; } = 10_000;

    /// <summary>Also raised when code sets the value.</summary>
    public Notice<string> Changed { get; } = new();
    public Notice<string> EndEdit { get; } = new();

    /// <summary>Raised when the player has ended the editing with Enter, which confirms the text.</summary>
    public Notice<string> Entered { get; } = new();

    /// <summary>The field that gets what is typed.</summary>
    internal static TextInput? Focused { get; private set; }

    /// <summary>Whether a text field takes the keys. Also true in the frame in which Enter ends the editing: that Enter must not start the game as
    /// well.</summary>
    internal static bool HasKeys => Focused != null || _typedIn == Clock.Frame;

    private protected override bool IsFocused => Focused == this;

    /// <summary>Gives the field the focus. The first letter that the player types replaces the whole text.</summary>
    public void Focus()
    {
        if (!Interactable) return;
        Begin(Value.Length);
        Mark();
    }

    public override void Press(PointerEvent e)
    {
        if (Focused != this) Focus();
        else if (Interactable) Begin(CaretAt(e));
    }

    /// <summary>Takes the focus away from the field that has it.</summary>
    internal static void EndFocus()
    {
        if (Focused is not { } input) return;
        Focused = null;
        _typedIn = Clock.Frame;
        input.EndEdit.Raise(input.Value);
    }

    /// <summary>Takes the focus away from all text fields. Also forgets in which frame a field was last edited, because frames are counted from 0
    /// again.</summary>
    internal static void Reset()
    {
        Focused = null;
        _typedIn = -1;
    }

    internal override void SwitchedOff()
    {
        base.SwitchedOff();
        if (IsFocused) EndFocus();
    }

    internal void Type(WindowInput input)
    {
        _typedIn = Clock.Frame;
        if (input.Typed.Count > 0) Insert(string.Concat(input.Typed));
        if (Keys.IsShortcut("A")) Mark();
        if (Keys.IsShortcut("V")) Insert(Device.Clipboard);
        if (Keys.IsShortcut("C")) Device.Clipboard = Value;
        if (Keys.Strikes(Key.Left)) Move(_caret - 1);
        if (Keys.Strikes(Key.Right)) Move(_caret + 1);
        if (Keys.Strikes(Key.Home)) Move(0);
        if (Keys.Strikes(Key.End)) Move(Value.Length);
        if (Keys.Strikes(Key.Backspace)) Remove(_caret - 1);
        if (Keys.Strikes(Key.Delete)) Remove(_caret);
        if (Keys.Starts(Key.Escape)) TakeBack();
        else if (Keys.Starts(Key.Enter))
        {
            EndFocus();
            FocusRing.PutOn(this, stays: false);
            Entered.Raise(Value);
        }
        else if (Keys.Starts(Key.Tab) || Keys.Starts(Key.Up) || Keys.Starts(Key.Down)) GoOn();
    }

    protected internal override void Paint(Painter paint, Rect area)
    {
        if (FocusRing.IsOn(this) && !IsFocused) PaintedButton.FocusRing(paint, area, Theme.Round, focused: 1);
        TextField.Draw(paint, area, Value, Hint, _caret, (float)(Clock.Now - _typedAt), NextState(), _isMarked && IsFocused);
    }

    private void Begin(int at)
    {
        if (Focused != this)
        {
            EndFocus();
            Focused = this;
            _before = Value;
        }
        Move(at);
    }

    /// <summary>Undoes the editing when the player presses Escape. If he hasn't changed anything, the screen hears the key as well, and closes.</summary>
    private void TakeBack()
    {
        var hasChanged = Value != _before;
        Value = _before;
        EndFocus();
        if (!hasChanged) _typedIn = -1;
    }

    /// <summary>Ends the editing when the player presses Tab or the up or down arrow. The focus ring hears the key as well, and moves on from this
    /// field.</summary>
    private void GoOn()
    {
        EndFocus();
        _typedIn = -1;
        FocusRing.PutOn(this, stays: true);
    }

    private void Mark()
    {
        Move(Value.Length);
        _isMarked = Value.Length > 0;
    }

    private void Insert(string text)
    {
        text = string.Concat(text.Where(letter => !char.IsControl(letter)));
        var (kept, at) = _isMarked ? ("", 0) : (Value, _caret);
        text = text[..Math.Clamp(MostLetters - kept.Length, 0, text.Length)];
        if (text.Length == 0) return;
        Value = kept.Insert(at, text);
        Move(at + text.Length);
    }

    private void Remove(int at)
    {
        if (!_isMarked && (at < 0 || at >= Value.Length)) return;
        Value = _isMarked ? "" : Value.Remove(at, 1);
        Move(at);
    }

    private void Move(int to)
    {
        _caret = Math.Clamp(to, 0, Value.Length);
        _typedAt = Clock.Now;
        _isMarked = false;
    }

    private int CaretAt(PointerEvent e)
    {
        if (!Rectangle.ScreenToLocal(e.Position, out var place)) return Value.Length;
        return TextField.CaretAt(Value, _caret, Rectangle.Size.X, place.X + Rectangle.Size.X * Rectangle.Pivot.X);
    }
}
