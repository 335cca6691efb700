namespace Draskel.Client;

/// <summary>A stick that stays where it was built.</summary>
public sealed class FixedJoystick : Joystick;

/// <summary>A stick that is invisible until a finger lands, and then appears under it.</summary>
public class FloatingJoystick : Joystick
{
    protected virtual bool Floats => true;

    public override void OnPointerDown(PointerEvent e)
    {
        if (Floats)
        {
            background.Anchored = ScreenPointToAnchoredPosition(e.Position);
            background.Active = true;
        }
        base.OnPointerDown(e);
    }

    public override void OnPointerUp(PointerEvent? e = null)
    {
        base.OnPointerUp(e);
        background.Active = !Floats;
    }

    protected override void OnStarted()
    {
        base.OnStarted();
        background.Active = !Floats;
    }
}

public enum JoystickType { Fixed = 0, Floating = 1, Dynamic = 2 }

/// <summary>A stick that can be switched between the three kinds.</summary>
public sealed class VariableJoystick : FloatingJoystick
{
    Vector2 fixedPosition;

    public JoystickType joystickType { get; private set; }
    public float MoveThreshold { get; set => field = Math.Abs(value); } = 1;

    protected override bool Floats => joystickType != JoystickType.Fixed;

    public void SetMode(JoystickType type)
    {
        joystickType = type;
        background.Active = !Floats;
        if (!Floats) background.Anchored = fixedPosition;
    }

    protected override void OnCreated() => fixedPosition = background.Anchored;

    protected override void HandleInput(float magnitude, Vector2 normalised)
    {
        if (joystickType == JoystickType.Dynamic) Follow(magnitude, normalised, MoveThreshold);
        base.HandleInput(magnitude, normalised);
    }
}
