using Draskel.Engine.Widgets;

namespace Draskel.Engine;

/// Something that fingers press. It rises under the mouse and sinks under a finger.
public abstract class Control : Graphic
{
    bool interactable = true;
    WidgetState state;

    /// False also if a group above it isn't interactable. Then the control still hears presses, so that it can say no, but does nothing.
    public bool Interactable
    {
        get
        {
            if (!interactable) return false;
            for (var above = Node; above != null; above = above.Parent)
                if (above.Get<Group>() is { Interactable: false, Enabled: true }) return false;
            return true;
        }
        set => interactable = value;
    }

    /// False: the focus ring skips it, such as the ground behind a panel.
    public bool TakesRing { get; set; } = true;

    public virtual void Press(PointerEvent e) { }

    /// The finger was lifted or taken away, wherever it was.
    public virtual void Release(PointerEvent e) { }

    /// Pressed and released on this control.
    public virtual void Click(PointerEvent e) { }

    internal WidgetState State => state with { Disabled = !Interactable };

    /// Arrow keys go on to the next control, unless this one does something with them.
    internal virtual bool Steer(System.Numerics.Vector2 way) => false;

    private protected virtual bool IsFocused => FocusRing.IsOn(this);

    internal override void SwitchedOff()
    {
        state = default;
        Pointer.LetGo(this);
    }

    /// Moves the state on, and returns it. Call it once for each picture.
    private protected WidgetState NextState()
    {
        state.Step(Pointer.IsOver(this), Pointer.IsOn(this), IsFocused, Clock.Delta);
        return State;
    }
}
