namespace Draskel.Client;

/// <summary>The sticks and buttons with which the player steers his character, and when he may use them. <c>LocalInput</c> turns them into the raid's
/// input.</summary>
public sealed partial class PlayerControlsManager : Manager<PlayerControlsManager>, IPausesWithRaid
{
    private const float SecondsOfKneeling = 1;

    private Vector2 _frozenInput;
    private int _frozenFinger;

    /// <summary>Where the walking keys pointed when an item made the player stand still. While they still point there, he doesn't walk. Null: the keys always
    /// count.</summary>
    private Vector2? _stoppedKeys;

    /// <summary>Holds all controls, and is hidden behind screens.</summary>
    public required Node Controls { get; init; }
    public required Joystick MovementJoystick { get; init; }
    public required Node MovementJoystickTutorial { get; init; }
    public required Joystick AimJoystick { get; init; }
    public required Node AimJoystickTutorial { get; init; }
    public required JuicyButton DashButton { get; init; }

    /// <summary>Where the walking keys point. Zero while the movement stick can't be used, and for keys that were held when an item stopped the player.</summary>
    public Vector2 WalkingKeys => MovementJoystick.IsUsable() && HeldKeys != _stoppedKeys ? HeldKeys : Vector2.Zero;

    /// <summary>The player holds the key that dashes again and again, as soon as he can.</summary>
    public bool DashesWithKey => Keys.Held(Key.Shift) && DashButton.IsUsable();

    private static bool HasLearntDash => SkillTreeManager.Instance is { } skills && skills.UpgradeStats.DashAvailable;
    private static Vector2 HeldKeys => new(Keys.Axis("Horizontal"), Keys.Axis("Vertical"));

    public void SetControlsActive(bool active)
    {
        MovementJoystick.Node.Active = AimJoystick.Node.Active = active;
        QuickActionButton1.Node.Active = QuickActionButton2.Node.Active = active;
        DashButton.Node.Active = active && !Q.Me.IsNone && HasLearntDash;
    }

    /// <summary>Shows each stick by itself: the lessons explain one after the other.</summary>
    public void SetControlsActive(bool move, bool aim)
    {
        CancelInvoke(UnblockControl);
        (MovementJoystick.Node.Active, AimJoystick.Node.Active) = (move, aim);
    }

    public void ResetControls()
    {
        MovementJoystick.OnPointerUp();
        AimJoystick.OnPointerUp();
    }

    /// <summary>Hides the controls for <c>seconds</c>. If an earlier block ends sooner, the controls return then. Negative: the controls stay hidden until
    /// other code shows them, and earlier blocks no longer end by themselves.</summary>
    public void BlockControl(float seconds)
    {
        if (seconds < 0) CancelInvoke(UnblockControl);
        SetControlsActive(false);
        ResetControls();
        if (seconds >= 0) Invoke(UnblockControl, seconds);
    }

    /// <summary>Shows the controls again, unless the player is dead: a burn may have killed him while he executed an enemy, or he has returned to his raid and
    /// waits for his defibrillator.</summary>
    public void UnblockControl()
    {
        if (!Q.IsRunning || !Q.FV.IsDead(Q.Me)) SetControlsActive(true);
    }

    public void DisplayTutorialMove(bool display) => MovementJoystickTutorial.Active = display;
    public void DisplayTutorialAim(bool display) => AimJoystickTutorial.Active = display;

    protected override void OnCreated()
    {
        base.OnCreated();
        DashButton.Node.Active = false;
        FollowItems();
        FollowBlocks();
        UIScreen.OnOpen.Subscribe(this, _ => LetGo());
        UIScreen.OnClose.Subscribe(this, _ => HideBehindScreens());
        Troubleshooter.OnToggled.Subscribe(this, LetGo);
        GameManager.OnStateChange.Subscribe(this, state => SetControlsActive(state == GameManager.State.Game));
        MultiplayerManager.OnDisconnectedEvent.Subscribe(this, ForgetSession);
        LogTolvanhex.Game.Log("[Player Controls Managers] - Register");
    }

    protected override void OnDestroyed() => LogTolvanhex.Game.Log("[Player Controls Managers] - UnRegister");

    protected override void OnFrame()
    {
        if (HeldKeys != _stoppedKeys) _stoppedKeys = null;
        UpdateItems();
    }

    private void FollowBlocks()
    {
        SimulationEvents.Subscribe<EventOnGameStart>(this, _ =>
        {
            MovementJoystick.HardReset();
            BlockControl(RaidEndManager.Instance is { HasReturned: true } ? 0 : PlayerView.SecondsOfLanding);
        });
        SimulationEvents.Subscribe<EventRequestGenerationCommandRequired>(this, _ =>
        {
            if (GameManager.IsInRaid) BlockControl(-1);
        });
        SimulationEvents.Subscribe<EventExecutionStarted>(this, execution =>
        {
            if (Q.IsMe(execution.Aggressor)) BlockControl(-1);
        });
        SimulationEvents.Subscribe<EventExecutionEnded>(this, execution =>
        {
            if (Q.IsMe(execution.Aggressor)) UnblockControl();
        });
        SimulationEvents.Subscribe<EventInteractionAnticipationStarted>(this, OnInteractionAnticipation);
        Fingers.Lifted.Subscribe(this, finger =>
        {
            if (finger.Index == _frozenFinger) _frozenInput = Vector2.Zero;
        });
    }

    private void OnInteractionAnticipation(EventInteractionAnticipationStarted interaction)
    {
        if (!Q.IsMe(interaction.Actor)) return;
        if (!(Q.FP.TryGet(interaction.Entity, out Container box) && box.IsSolo) && !Q.FP.IsDown(interaction.Entity)) return;
        _frozenInput = MovementJoystick.Input;
        _frozenFinger = MovementJoystick.HeldBy;
        MovementJoystick.Enabled = false;
        MovementJoystick.Input = Vector2.Zero;
        BlockControl(SecondsOfKneeling);
        Invoke(Thaw, SecondsOfKneeling);
    }

    /// <summary>Gives the movement stick back its direction from before the player knelt. He walks on if his thumb is still on it.</summary>
    private void Thaw()
    {
        MovementJoystick.Input = _frozenInput;
        MovementJoystick.Enabled = true;
    }

    /// <summary>Stops the player until he pushes the stick again or presses other keys.</summary>
    private void StandStill()
    {
        MovementJoystick.HardReset();
        _stoppedKeys = HeldKeys;
    }

    /// <summary>Resets both sticks when a screen opens. A hidden or disabled stick isn't notified when its thumb is lifted, so the player would walk and shoot
    /// on behind the screen.</summary>
    private void LetGo()
    {
        MovementJoystick.HardReset();
        AimJoystick.HardReset();
        _frozenInput = Vector2.Zero;
        HideBehindScreens();
    }

    private void HideBehindScreens() => Controls.Active =
        UIManager.Instance is not { UIOpen: true } && Troubleshooter.Instance is not { IsOpen: true };

    /// <summary>Forgets all that belongs to the last session: the next one uses the same handles for other entities, and no tween will finish any
    /// more.</summary>
    private void ForgetSession()
    {
        CancelInvoke(UnblockControl);
        CancelInvoke(Thaw);
        MovementJoystick.Enabled = true;
        UpdateQuickActionButtons();
        Controls.ResetPose();
    }
}

internal static class ControlExtensions
{
    /// <summary>Whether the control is enabled and visible, so that fingers would reach it.</summary>
    public static bool IsUsable(this Component control) => control.Enabled && control.Node.ActiveInTree;
}
