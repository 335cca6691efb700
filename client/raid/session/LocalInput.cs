namespace Draskel.Client;

/// Turns what hands do into what the raid understands, once for each tick.
public sealed class LocalInput : Component
{
    /// How far the aim stick has to be pushed until the weapon fires.
    public static float FireThreshold { get; set; } = .5f;

    // A press may be shorter than a tick: it counts until the next one has heard of it.
    bool dash, quickAction1, quickAction2;
    Vector2 swipe;

    protected override void OnCreated() => Sessions.PollInput = Poll;

    protected override void OnFrame()
    {
        if (PlayerControlsManager.Instance is not { IsBlocked: false } controls) return;
        dash |= controls.Dash || controls.MovementJoystick.HasSwiped;
        quickAction1 |= controls.QuickAction1;
        quickAction2 |= controls.QuickAction2;
        if (controls.MovementJoystick.HasSwiped) swipe = controls.MovementJoystick.SwipeDirection;
    }

    PlayerInput Poll(Game game, int slot)
    {
        if (PlayerControlsManager.Instance is not { } controls) return default;
        var aim = controls.AimJoystick.Direction;
        var input = new Input
        {
            MoveDirection = Movement(controls).ToFixed(), AimDirection = aim.ToFixed(), DashDirection = swipe.ToFixed(),
            FireButton = new(aim.Length() > FireThreshold), DashButton = new(dash || !controls.IsBlocked && controls.Dash),
            QuickActionButton_1 = new(quickAction1 || !controls.IsBlocked && controls.QuickAction1),
            QuickActionButton_2 = new(quickAction2 || !controls.IsBlocked && controls.QuickAction2),
        };
        (dash, quickAction1, quickAction2, swipe) = (false, false, false, Vector2.Zero);
        return input.Pack();
    }

    static Vector2 Movement(PlayerControlsManager controls)
    {
        if (controls.IsBlocked) return Vector2.Zero;
        var keys = new Vector2(Keys.Axis("Horizontal"), Keys.Axis("Vertical"));
        return keys == Vector2.Zero ? controls.MovementJoystick.Direction : Vector2.Normalize(keys);
    }
}
