namespace Draskel.Client;

// Where the controls lie.
public sealed partial class PlayerControlsManager
{
    public static UiRect Build()
    {
        var move = BuildStick("Move", DynamicJoystick.Side.Left, out var moveHand);
        var aim = BuildStick("Aim", DynamicJoystick.Side.Right, out var aimHand);
        var dash = new JuicyButton { OverrideSounds = true, Key = Key.Space };
        var sound = new AudioSource();
        var slots = new UiRect("Quick items", At.Full())
        {
            QuickActionSlot.Build(At.BottomRight(-243, 515, QuickSlot.Size, QuickSlot.Size), Key.D1, out var slot1),
            QuickActionSlot.Build(At.BottomRight(-95, 515, QuickSlot.Size, QuickSlot.Size), Key.D2, out var slot2),
        };
        var shown = new UiRect("Shown", At.Full())
        {
            move.Node, aim.Node, slots,
            new UiRect("Dash", At.BottomRight(-480, 130, 120, 120)) { dash, DashCooldownDisplayer.Build() },
            InteractionPrompts.Build(),
        };
        var controls = new PlayerControlsManager
        {
            Controls = shown, MovementJoystick = move, MovementJoystickTutorial = moveHand, AimJoystick = aim,
            AimJoystickTutorial = aimHand, DashButton = dash, QuickButtonsParent = slots, Slot1 = slot1, Slot2 = slot2,
            AudioSource = sound, QuickActionFailedSoundEffect = new("ui.refused"),
        };
        return new UiRect("Controls", At.Full())
        {
            new Canvas { SortingOrder = SortingOrders.Hud - 1 }, controls, new DesktopControls(controls), sound, shown,
        };
    }

    private static Joystick BuildStick(string name, DynamicJoystick.Side side, out UiRect hand)
    {
        var handle = new UiRect("Handle", At.Size(90, 90))
        {
            new CustomGraphic(static (paint, area) => ThumbStick.DrawHandle(paint, area, Fingers.IsTouch)) { HitTarget = false },
        };
        var background = new UiRect("Background", At.Size(220, 220))
        {
            new CustomGraphic(static (paint, area) => ThumbStick.DrawBackground(paint, area, Fingers.IsTouch)) { HitTarget = false }, handle,
        };
        var stick = new DynamicJoystick { Anchor = side, Background = background, Handle = handle, DeadZone = .1f, HandleRange = .6f };
        hand = LessonHand.Build(At.Middle(14, -36, 72, 72), forThumbs: true);

        // The area that takes presses is larger than the stick, because thumbs may land all around it. It is built at its final place: the end of a session
        // puts everything back to where it was built.
        var place = side == DynamicJoystick.Side.Left
            ? At.BottomLeft(DynamicJoystick.FromEdge, 256, 300, 300)
            : At.BottomRight(-DynamicJoystick.FromEdge, 256, 300, 300);
        _ = new UiRect(name, place) { stick, new FadeGroup(), background, hand };
        return stick;
    }
}
