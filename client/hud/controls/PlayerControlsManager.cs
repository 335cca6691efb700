namespace Draskel.Client;

/// The sticks and buttons with which a player steers.
public sealed class PlayerControlsManager : Manager<PlayerControlsManager>
{
    public Joystick MovementJoystick { get; init; } = null!;
    public Joystick AimJoystick { get; init; } = null!;

    /// Held at the moment, by a finger or its key.
    public bool Dash => Keys.Held(Key.Space) || Keys.Held(Key.Shift);
    public bool QuickAction1 => Keys.Held(Key.D1);
    public bool QuickAction2 => Keys.Held(Key.D2);

    /// Only in raids.
    public bool IsActive { get; private set; }

    /// Nobody moves at home, and while a screen is open.
    public bool IsBlocked { get => field || !IsActive || UIManager.Instance is { } screens && screens.IsUIOpen(); set; }

    public void SetControlsActive(bool active)
    {
        IsActive = active;
        (MovementJoystick.Node.Active, AimJoystick.Node.Active) = (active, active);
    }

    public void ResetControls()
    {
        IsBlocked = false;
        MovementJoystick.HardReset();
        AimJoystick.HardReset();
    }
}
