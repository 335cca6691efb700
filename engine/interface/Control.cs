using Draskel.Engine.Widgets;

namespace Draskel.Engine;

/// <summary>Something that fingers press. It rises under the mouse and sinks under a finger.</summary>
public abstract class Control : Graphic
{
    private bool _interactable = true;
    private WidgetState _state;

    /// <summary>Whether the player can use the control. False also if a group that contains the control isn't interactable. Such a control is still told of
    /// presses, so that it can show the player that it does nothing.</summary>
    public bool Interactable
    {
        get
        {
            if (!_interactable) return false;
            for (var above = Node; above != null; above = above.Parent)
                if (above.Get<FadeGroup>() is { Interactable: false, Enabled: true }) return false;
            return true;
        }
        set => _interactable = value;
    }

    /// <summary>False: the focus ring skips it, such as the ground behind a panel.</summary>
    public bool TakesRing { get; set; } = true;

    public virtual void Press(PointerEvent e) { }

    /// <summary>Called when the press of this control ends, wherever the finger is by then: the finger or key was lifted, the finger began to scroll, or the
    /// control was switched off.</summary>
    public virtual void Release(PointerEvent e) { }

    /// <summary>Called when a finger has gone down and up on this control, or, for a button, when the player has pressed its key.</summary>
    public virtual void Click(PointerEvent e) { }

    internal WidgetState State => _state with { Disabled = !Interactable };

    /// <summary>Lets the control use an arrow key, and returns whether it did. False: the key moves the focus ring to the next control.</summary>
    internal virtual bool Steer(System.Numerics.Vector2 way) => false;

    private protected virtual bool IsFocused => FocusRing.IsOn(this);

    internal override void SwitchedOff()
    {
        _state = default;
        PointerDispatcher.LetGo(this);
    }

    /// <summary>Moves the state on, and returns it. Call it once for each picture.</summary>
    private protected WidgetState NextState()
    {
        _state.Step(PointerDispatcher.IsOver(this), PointerDispatcher.IsOn(this), IsFocused, Clock.Delta);
        return State;
    }
}
