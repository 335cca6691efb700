using Draskel.Engine.Widgets;

namespace Draskel.Engine;

/// <summary>Something that fingers press. It rises under the mouse and sinks under a finger.</summary>
public abstract class Control : Graphic
{
    bool interactable = true;
    WidgetState state;

    /// <summary>False also if a group above it isn't interactable. Then the control still hears presses, so that it can say no, but does nothing.</summary>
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

    /// <summary>False: the focus ring skips it, such as the ground behind a panel.</summary>
    public bool TakesRing { get; set; } = true;

    public virtual void Press(PointerEvent e) { }

    /// <summary>The finger was lifted or taken away, wherever it was.</summary>
    public virtual void Release(PointerEvent e) { }

    /// <summary>Pressed and released on this control.</summary>
    public virtual void Click(PointerEvent e) { }

    internal WidgetState State => state with { Disabled = !Interactable };

    /// <summary>Arrow keys go on to the next control, unless this one does something with them.</summary>
    internal virtual bool Steer(System.Numerics.Vector2 way) => false;

    private protected virtual bool IsFocused => FocusRing.IsOn(this);

    internal override void SwitchedOff()
    {
        state = default;
        Pointer.LetGo(this);
    }

    /// <summary>Moves the state on, and returns it. Call it once for each picture.</summary>
    private protected WidgetState NextState()
    {
        state.Step(Pointer.IsOver(this), Pointer.IsOn(this), IsFocused, Clock.Delta);
        return State;
    }
}
