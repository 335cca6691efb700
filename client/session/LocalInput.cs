namespace Draskel.Client;

/// <summary>Turns keys, buttons and sticks into the raid's input, once for each tick.</summary>
public sealed class LocalInput : Component
{
    Vector2 _previousQuickActionAim_1;

    // Not every frame has a tick, so presses and swipes are kept for the next one.
    bool dash, quickAction1, quickAction2;
    Vector2 swipe;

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
            DashDirection = ToStick(swipe),
            FireButton = new(aim.Length() > FireThreshold),
            DashButton = new(dash || swipe != Vector2.Zero),
            QuickActionButton_1 = new(quickAction1),
            QuickActionButton_2 = new(quickAction2),
        };
        dash = false;
        quickAction1 = false;
        quickAction2 = false;
        swipe = Vector2.Zero;
        return input;
    }

    protected override void OnStarted()
    {
        Sessions.PollInput = (_, _) => PollInput().Pack();
        PlayerControlsManager.Instance?.MovementJoystick.OnSwipe.Subscribe(this, direction => swipe = direction);
    }

    protected override void OnFrame()
    {
        if (PlayerControlsManager.Instance is { } controls) NotePresses(controls);
    }

    void NotePresses(PlayerControlsManager controls)
    {
        dash |= controls.DashButton.IsPressed || controls.DashesWithKey;
        quickAction1 |= controls.QuickActionButton_1.IsPressed;
        quickAction2 |= controls.QuickActionButton_2.IsPressed;
    }

    void FollowItemStick(PlayerControlsManager controls)
    {
        var first = controls.QuickActionJoystick_1.Direction;
        if (IsAimed(first) != IsAimed(_previousQuickActionAim_1))
        {
            (IsAimed(first) ? OnStartedAimingWithQuickActionItem : OnStoppedAimingWithQuickActionItem).Raise();
            Vibrations.Selection();
        }
        _previousQuickActionAim_1 = first;
    }

    static bool IsAimed(Vector2 stick) => stick.Length() > QuickActionThreshold;

    /// <summary>Turns a stick's direction into fixed-point numbers, since no others may enter a tick. NaN and infinity become zero.</summary>
    static FixedVector2 ToStick(Vector2 stick)
    {
        var length = stick.Length();
        return float.IsFinite(length) ? (stick / Math.Max(1, length)).ToFixed() : default;
    }
}
