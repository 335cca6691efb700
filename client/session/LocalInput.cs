namespace Draskel.Client;

/// <summary>Turns keys, buttons and sticks into the raid's input, once for each tick.</summary>
public sealed class LocalInput : Component
{
    private Vector2 _previousQuickActionAim1;

    // Not every frame has a tick, so presses and swipes are kept for the next one.
    private bool _dash, _quickAction1, _quickAction2;
    private Vector2 _swipe;

    /// <summary>How far the aim stick has to be pushed until the weapon fires.</summary>
    public static float FireThreshold { get; set; } = .5f;

    /// <summary>How far a quick item's stick has to be pushed until the player aims with it.</summary>
    public static float QuickActionThreshold { get; set; } = .25f;

    public static Notice OnStartedAimingWithQuickActionItem { get; } = new();
    public static Notice OnStoppedAimingWithQuickActionItem { get; } = new();

    public Input PollInput()
    {
        if (PlayerControlsManager.Instance is not { } controls) return default;
        NotePresses(controls);
        FollowItemStick(controls);
        var aim = controls.AimJoystick.Direction;
        var keys = controls.WalkingKeys;
        var input = new Input
        {
            MoveDirection = ToStick(keys == Vector2.Zero ? controls.MovementJoystick.Direction : Vector2.Normalize(keys)),
            AimDirection = ToStick(aim),
            DashDirection = ToStick(_swipe),
            FireButton = new(aim.Length() > FireThreshold),
            DashButton = new(_dash || _swipe != Vector2.Zero),
            QuickActionButton1 = new(_quickAction1),
            QuickActionButton2 = new(_quickAction2),
        };
        _dash = false;
        _quickAction1 = false;
        _quickAction2 = false;
        _swipe = Vector2.Zero;
        return input;
    }

    protected override void OnStarted()
    {
        Sessions.PollInput = (_, _) => PollInput().Pack();
        PlayerControlsManager.Instance?.MovementJoystick.OnSwipe.Subscribe(this, direction => _swipe = direction);
    }

    protected override void OnFrame()
    {
        if (PlayerControlsManager.Instance is { } controls) NotePresses(controls);
    }

    private void NotePresses(PlayerControlsManager controls)
    {
        _dash |= controls.DashButton.IsPressed || controls.DashesWithKey;
        _quickAction1 |= controls.QuickActionButton1.IsPressed;
        _quickAction2 |= controls.QuickActionButton2.IsPressed;
    }

    private void FollowItemStick(PlayerControlsManager controls)
    {
        var first = controls.QuickActionJoystick1.Direction;
        if (IsAimed(first) != IsAimed(_previousQuickActionAim1))
        {
            (IsAimed(first) ? OnStartedAimingWithQuickActionItem : OnStoppedAimingWithQuickActionItem).Raise();
            Vibrations.Selection();
        }
        _previousQuickActionAim1 = first;
    }

    private static bool IsAimed(Vector2 stick) => stick.Length() > QuickActionThreshold;

    /// <summary>Turns a stick's direction into fixed-point numbers, since no others may enter a tick. NaN and infinity become zero.</summary>
    private static FixedVector2 ToStick(Vector2 stick)
    {
        var length = stick.Length();
        return float.IsFinite(length) ? (stick / Math.Max(1, length)).ToFixed() : default;
    }
}
