using System.Numerics;
using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Engine;

/// <summary>A button, which is clicked when a finger goes down and up on it. Its children move with its face when it is pressed. Without style, caption and
/// icon it is invisible, but can still be pressed.</summary>
public class Button : Control
{
    public SceneEvent Clicked { get; } = new();

    public ButtonStyle? Style { get; set; }
    public string Caption { get; set; } = "";
    public TextStyle Lettering { get; set; } = Theme.Label;

    /// <summary>An icon before the caption: one of the constants in <c>Icon</c>. 0: none.</summary>
    public int Icon { get; set; }

    /// <summary>The key that clicks the button, shown on it to players who use keys. The orange button of a screen has F by default.</summary>
    public Key Key { get => field == Key.None && IsNext ? Key.F : field; set; }

    /// <summary>Another key that clicks the button. It isn't shown.</summary>
    public Key OtherKey { get; set; }

    public override void Press(PointerEvent e) => FrameOutput.Remember();

    public override void Click(PointerEvent e)
    {
        if (Interactable) Clicked.Raise();
    }

    /// <summary>Whether this button is what the player should do next, as the orange button of a screen usually is. F clicks it unless it has another
    /// <c>Key</c>.</summary>
    protected virtual bool IsNext => Style == ButtonStyle.Next;

    /// <summary>False: keys don't press the button, so that a player who hammers a key doesn't press it by accident.</summary>
    protected internal virtual bool TakesKeys => true;

    internal bool Hears(Key key) => TakesKeys && Has(key);

    /// <summary>Whether this key clicks the button. Enter clicks a button whose <c>Key</c> is F, and Escape clicks every cross that closes something. Beside a
    /// caption, a cross means something else, such as "No!".</summary>
    internal bool Has(Key key)
    {
        if (key == Key || key == OtherKey) return true;
        if (key == Key.Enter) return Key == Key.F;
        return key == Key.Escape && Icon == Themes.Icon.Cross && Caption.Length == 0;
    }

    internal override Vector2 ContentShift => IsVisible ? new(0, PaintedButton.ContentShift(State)) : default;

    protected internal override void Paint(Painter paint, Rect area)
    {
        var state = NextState();
        if (!IsVisible)
        {
            PaintedButton.FocusRing(paint, area, Theme.Round, state.Focused);
            return;
        }
        var style = Style ?? ButtonStyle.Second;
        if (Caption.Length > 0) PaintedButton.Draw(paint, area, Caption, state, style, Icon, ShownKey, Lettering);
        else if (Icon != 0) PaintedButton.DrawIcon(paint, area, Icon, state, style);
        else PaintedButton.Face(paint, area, style.In(state), state);
    }

    /// <summary>Null: no key is shown. While the player types, the text field takes every key.</summary>
    private string? ShownKey => PointerDispatcher.IsTouch || TextInput.HasKeys || Key == Key.None ? null : Keys.NameOf(Key);
    private bool IsVisible => Style != null || Caption.Length > 0 || Icon != 0;
}
