/*
 * Builds the kinds of stick on top of Joystick: one that stays put, one that jumps under the
 * finger, and one that switches at run time. The overrides in FloatingJoystick ask Floats on
 * start, press and release, so VariableJoystick changes all three by overriding that single
 * property. SetMode puts the background back where OnCreated found it.
 */
namespace Draskel.Client;

/// <summary>A stick that stays where it was built.</summary>
public sealed class FixedJoystick : Joystick;

/// <summary>A stick that is invisible until a finger lands, and then appears under it.</summary>
public class FloatingJoystick : Joystick
{
    protected virtual bool Floats => true;

    public override void OnPointerDown(PointerEvent e)
    {
        // The background moves first, so the base class handles the press with the stick already
        // under the finger.
        if (Floats)
        {
            Background.Anchored = ScreenPointToAnchoredPosition(e.Position);
            Background.Active = true;
        }
        base.OnPointerDown(e);
    }

    public override void OnPointerUp(PointerEvent? e = null)
    {
        base.OnPointerUp(e);
        Background.Active = !Floats;
    }

    protected override void OnStarted()
    {
        base.OnStarted();
        Background.Active = !Floats;
    }
}

public enum JoystickType { Fixed = 0, Floating = 1, Dynamic = 2 }

/// <summary>A stick that can be switched between the three kinds.</summary>
public sealed class VariableJoystick : FloatingJoystick
{
    private Vector2 _fixedPosition;

    public JoystickType JoystickType { get; private set; }
    /// <summary>
    /// The sign is dropped on assignment: -2 is stored as 2.
    /// </summary>
    public float MoveThreshold { get; set => field = Math.Abs(value); } = 1;

    protected override bool Floats => JoystickType != JoystickType.Fixed;

    public void SetMode(JoystickType type)
    {
        JoystickType = type;
        Background.Active = !Floats;
        if (!Floats) Background.Anchored = _fixedPosition;
    }

    protected override void OnCreated() => _fixedPosition = Background.Anchored;

    protected override void HandleInput(float magnitude, Vector2 normalised)
    {
        // Only Dynamic drags the stick along; Floating stays where the press put it.
        if (JoystickType == JoystickType.Dynamic) Follow(magnitude, normalised, MoveThreshold);
        base.HandleInput(magnitude, normalised);
    }
}
