/*
 * Checks what the player's hands put into the input of a tick: walking, aiming, firing and
 * dashing. Most tests call Land, which wraps the session's poll so that each polled input is also
 * added to Ticks, and then look at the newest entry. A few ask LocalInput directly, for moments
 * before the controls appear or for values that a frame could overwrite. Kneeling, executions and
 * death are not played but raised as simulation events. Keys, buttons and touches stay as they
 * were set until a test changes them, so the number of frames in between matters.
 */
using System.Numerics;

namespace Draskel.Client.Tests;

/// <summary>How keys, mouse and fingers become the inputs of ticks.</summary>
public sealed class SteeringTests : SteeredTest
{
    [Fact]
    public void Nobody_moves_or_fires_while_he_lands_or_reads_a_screen()
    {
        // Land would wait until the controls are there, and the landing would be over. The keys
        // and the button are held from here on, and must work without a new press once the player
        // is free.
        StartRaid();
        Input.Keys.UnionWith([Key.W, Key.Shift]);
        (Input.Mouse, Input.LeftButton) = (new(1200, 600), true);
        var hands = Scenes.Find<LocalInput>()!;
        Frame(150);
        AssertRests(hands.PollInput());

        // The landing ends between frame 150 and frame 170.
        Frame(20);
        AssertFree(hands.PollInput());

        UIManager.Instance!.ShowPopup<SettingsScreen>();
        Frame(3);
        AssertRests(hands.PollInput());
        UIManager.Instance.HidePopup<SettingsScreen>();
        Frame(3);
        AssertFree(hands.PollInput());

        // W gives the direction, the left button the shot and Shift the dash.
        static void AssertFree(Input input) =>
            Assert.Equal((new FixedVector2(0, 1), true, true), (input.MoveDirection, input.FireButton.IsDown, input.DashButton.IsDown));
    }

    [Fact]
    public void A_click_of_one_frame_brings_a_shot_toward_the_mouse_and_the_right_button_only_aims()
    {
        Land();
        var shots = 0;
        SimulationEvents.Subscribe<EventWeaponAction>(this, shot => shots += Q.IsMe(shot.Source) ? 1 : 0);
        // This is a point three units to the left of the player, three ahead and one up. Its place
        // in the viewport, times the size of the window, is the pixel for the mouse.
        var seen = CameraRig.Game.ToViewport(Here.ToVector() + new Vector3(-3, 1, 3));

        (Input.Mouse, Input.RightButton) = (new Vector2(seen.X, seen.Y) * Input.Window, true);
        Frame(2);
        // The direction is a diagonal with a length of about .4, since .283 squared, taken twice,
        // is .16. The length counts here, not just the angle.
        Assert.True(Vector2.Distance(new(-.283f, .283f), Ticks[^1].AimDirection.ToVector()) < .02f, $"{Ticks[^1].AimDirection}");
        Frame(40);
        Assert.DoesNotContain(Ticks, tick => tick.FireButton.IsDown);

        Input.RightButton = false;
        Frame(64);
        shots = 0;
        Click(Input.Mouse);
        Frame(30);
        // One click may bring more than one shot, but the weapon must not go on firing. Thirty
        // frames later the input is at rest again.
        Assert.InRange(shots, 1, 3);
        AssertRests(Ticks[^1]);
    }

    [Fact]
    public void The_mouse_pushes_the_sticks_until_keys_walk_and_then_shoots_through_them()
    {
        Land();
        (Input.Mouse, Input.LeftButton) = (PixelOf(Controls.MovementJoystick), true);
        Frame();
        Input.Mouse += new Vector2(110, 0);
        Frame(2);
        // The mouse button is down, but it holds the stick, so nothing is fired.
        Assert.Equal((1, false), ((int)MathF.Round(Ticks[^1].MoveDirection.X.ToFloat()), Ticks[^1].FireButton.IsDown));

        // From the first key on, the stick no longer has a claim on the mouse: a click on the same
        // place is a shot.
        Input.Keys.Add(Key.S);
        Frame(2);
        Assert.Equal(new(0, -1), Ticks[^1].MoveDirection);

        // The button has to come up first, or the click below would not be a new press.
        Input.LeftButton = false;
        Frame();
        Click(Controls.MovementJoystick);
        Assert.True(Ticks[^1].FireButton.IsDown);
    }

    [Fact]
    public void Who_walked_with_keys_last_time_shoots_through_the_sticks_before_his_first_step()
    {
        // The setting has to be there before the raid starts, because no key is pressed in this
        // test that could change it.
        Prefs.Set("walks_with_keys", 1);
        Land();
        Click(Controls.MovementJoystick);
        Assert.Equal((default, true), (Ticks[^1].MoveDirection, Ticks[^1].FireButton.IsDown));
        Frame(30);
        Assert.Equal(0, Controls.AimJoystick.Node.Get<FadeGroup>()!.Alpha);
    }

    [Fact]
    public void No_banner_catches_a_shot()
    {
        Land();
        var tapped = false;
        UIManager.Notify(null, "A friend is now online", "", () => tapped = true);
        Frame(40);
        Click(Scenes.Find<NotificationPopup>()!.Node.InChildren<Text>()!);
        // The whole list is searched, and not only the last tick, because the shot may be over by
        // now.
        Assert.Equal((true, false), (Ticks.Exists(static tick => tick.FireButton.IsDown), tapped));
    }

    [Fact]
    public void Two_thumbs_walk_and_fire_at_once()
    {
        Land();
        // The left thumb lands beside the middle of the stick. Pushed up by 200, it gives exactly
        // (0, 1), so the push counts from where the thumb landed: from the middle, it would be
        // (60, 230) and lean to the right.
        var (left, right) = (PixelOf(Controls.MovementJoystick) + new Vector2(60, 30), PixelOf(Controls.AimJoystick));
        Touch(left, right);
        Touch(left + new Vector2(0, 200), right + new Vector2(-50, 0));
        Frame();
        // The right thumb is 50 pixels from its start and does not fire yet. At 60 it does, so the
        // limit lies in between.
        Assert.Equal((new FixedVector2(0, 1), false), (Ticks[^1].MoveDirection, Ticks[^1].FireButton.IsDown));

        Touch(left + new Vector2(0, 200), right + new Vector2(-60, 0));
        Frame();
        Assert.True(Ticks[^1].FireButton.IsDown && Ticks[^1].AimDirection.X < 0);
    }

    /// <summary>The player dashes in a frame without a tick. On a fast screen most frames have none.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_dash_between_two_ticks_reaches_exactly_the_next_one(bool bySwipe)
    {
        Land();
        const float instant = 1f / 4096;
        var thumb = PixelOf(Controls.MovementJoystick);
        // Runs tiny frames until one of them has a tick. The next tick is then as far away as it
        // can be, which leaves room for the whole dash.
        for (Ticks.Clear(); Ticks.Count == 0;) Frame(seconds: instant);
        Ticks.Clear();
        // The swipe moves by 100 pixels in the second frame. The button is just held for two
        // frames. Touch can't be used here, because its frame has the usual length and could bring
        // a tick.
        foreach (var pixels in (float[])[0, 100])
        {
            Input.Touches.Clear();
            Input.Touches.Add(new(0, bySwipe ? thumb + new Vector2(pixels, 0) : PixelOf(Controls.DashButton)));
            Frame(seconds: instant);
        }
        Input.Touches.Clear();
        Frame(3, instant);
        // Five frames of 1/4096 second are little more than a millisecond. If a tick fell into
        // them, the test would prove nothing.
        Assert.Empty(Ticks);

        Frame(4);
        // Single fails if the dash is lost, and also if a second tick repeats it.
        var dash = Assert.Single(Ticks, tick => tick.DashButton.IsDown);
        Assert.Equal(bySwipe, dash.DashDirection.X > Fixed.Half);
    }

    [Fact]
    public void A_stick_that_is_no_number_or_too_long_does_not_get_into_a_tick()
    {
        Land();
        // The first stick is seven times too long and must be cut to length 1. The second one is
        // no number and must count as not pushed, so it neither aims nor fires.
        Controls.MovementJoystick.Input = new(0, 7);
        Controls.AimJoystick.Input = new(float.NaN, 1);
        // The poll follows at once, without a frame in which the sticks could be set anew.
        var input = Scenes.Find<LocalInput>()!.PollInput();
        Controls.ResetControls();
        Assert.Equal((new FixedVector2(0, 1), default, false), (input.MoveDirection, input.AimDirection, input.FireButton.IsDown));
    }

    [Fact]
    public void The_sticks_lie_in_their_corners_in_the_second_raid_too()
    {
        Land();
        var corners = Places();
        Assert.True(corners.Move.X < Device.Window.X / 4 && corners.Aim.X > Device.Window.X * 3 / 4);

        MultiplayerManager.Instance!.DisconnectAndReturnToLobby();
        Until(() => IsAtHome, "The way home");
        Land();
        // The places must be exactly the same. A shift that is added once per raid would show
        // here.
        Assert.Equal(corners, Places());

        static (Vector2 Move, Vector2 Aim) Places() =>
            (Controls.MovementJoystick.ScreenPointOf(default), Controls.AimJoystick.ScreenPointOf(default));
    }

    [Fact]
    public void Who_kneels_stands_still_for_a_second_and_is_free_in_the_next_raid_if_this_one_ends_meanwhile()
    {
        Land();
        Input.Keys.Add(Key.W);
        Kneel();
        // After 60 frames he still kneels, and after 68 he walks, with W held all the time.
        Frame(60);
        Assert.Equal(default, Ticks[^1].MoveDirection);
        Frame(8);
        Assert.Equal(new(0, 1), Ticks[^1].MoveDirection);

        // The raid ends right after he has knelt down. If the block outlived it, W would do
        // nothing after the second landing.
        Kneel();
        MultiplayerManager.Instance!.DisconnectAndReturnToLobby();
        Until(() => IsAtHome, "The way home");
        Land();
        Frame(2);
        Assert.Equal(new(0, 1), Ticks[^1].MoveDirection);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]   // the player dies of a burn while he executes a foe
    public void Who_dies_on_his_knees_is_not_asked_to_steer_again(bool isExecuting)
    {
        Land();
        if (isExecuting) SimulationEvents.Raise(new EventExecutionStarted { Aggressor = Q.Me, ExecutionConfig = GameAssets.All.All.OfType<ExecutionConfig>().First() });
        else Kneel();
        Q.FP.Ref<Health>(Q.Me).IsDead = true;
        SimulationEvents.Raise(new EventKilled { Character = Q.Me });
        // The end of an execution would give the sticks back, but it comes after his death.
        if (isExecuting) SimulationEvents.Raise(new EventExecutionEnded { Aggressor = Q.Me });
        // Kneeling takes up to 68 frames, so its end lies within this wait.
        Frame(70);
        Assert.False(Controls.MovementJoystick.Node.Active);
    }

    /// <summary>The sticks are hidden while the player hangs on the rope or kneels, and a pause must not bring them back too early. Otherwise, he would slide
    /// along.</summary>
    [Theory]
    [InlineData("lands")]
    [InlineData("kneels")]
    public void The_sticks_come_back_no_sooner_for_a_pause(string moment)
    {
        if (moment == "lands") StartRaid();
        else
        {
            Land();
            Kneel();
        }
        Frame(10);
        var settings = UIManager.Instance!.GetScreen<SettingsScreen>()!;
        settings.Show();
        // This is longer than landing or kneeling takes: at most 170 and 68 frames in the tests
        // above. The sticks must still be out of use afterwards, so the time under the settings
        // must not count.
        Frame(300);
        settings.Hide();
        Frame(15);
        Assert.False(IsUsable());
        Until(IsUsable, "The stick");

        // The stick may be visible but disabled, or enabled under a hidden parent. Only both
        // together let the player steer.
        static bool IsUsable() => Controls.MovementJoystick is { Enabled: true, Node.ActiveInTree: true };
    }

    /// <summary>
    /// Raises only the start of an interaction with a new, otherwise empty container. No event for
    /// its end follows, so the controls come back by time alone.
    /// </summary>
    private static void Kneel()
    {
        var box = Q.FP.Create();
        Q.FP.Set(box, new Container { IsSolo = true });
        SimulationEvents.Raise(new EventInteractionAnticipationStarted { Actor = Q.Me, Entity = box });
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]   // the player would walk on by himself
    public void A_thumb_that_is_lifted_while_he_kneels_pushes_no_more(bool staysDown)
    {
        Land();
        var thumb = Controls.MovementJoystick.ScreenPointOf(default);
        Touch(thumb);
        for (var i = 0; i < 5; i++) Touch(thumb + new Vector2(0, 60));
        Assert.True(Ticks[^1].MoveDirection.Y > 0);
        Kneel();
        // Seventy frames reach past the end of the kneeling. In the second case the thumb is
        // lifted after 20 of them, while the stick can't be used, and the stick must not keep its
        // last push.
        for (var i = 0; i < 70; i++)
        {
            if (staysDown || i < 20) Touch(thumb + new Vector2(0, 60));
            else Touch();
        }
        Assert.Equal(staysDown, Ticks[^1].MoveDirection.Y > 0);
    }

    /// <summary>The player kneels and opens his bag, with a thumb still on the screen. The thumb must not move him until it was lifted: otherwise, he would
    /// walk away from the teammate whom he helps, behind the open bag.</summary>
    [Fact]
    public void A_thumb_that_still_lies_there_when_a_screen_opens_while_he_kneels_has_to_land_anew()
    {
        Land();
        var thumb = Controls.MovementJoystick.ScreenPointOf(default);
        Touch(thumb);
        Push(5);
        Kneel();
        Push(20);
        var bag = UIManager.Instance!.GetScreen<InventoryScreen>()!;
        bag.Show();
        // The kneeling ends under the open bag. Without the bag, the thumb would move the player
        // again now, as in the test above.
        Push(70);
        Assert.Equal(default, Ticks[^1].MoveDirection);

        bag.Hide();
        // Lifting and landing take a frame each. Only then does the same push count again.
        Touch();
        Touch(thumb);
        Push(5);
        Assert.True(Ticks[^1].MoveDirection.Y > 0);

        void Push(int frames)
        {
            for (var i = 0; i < frames; i++) Touch(thumb + new Vector2(0, 60));
        }
    }

    [Fact]
    public void Thumbs_that_are_lifted_over_a_problem_report_neither_walk_nor_shoot_on()
    {
        Land();
        Vector2[] thumbs = [Controls.MovementJoystick.ScreenPointOf(default), Controls.AimJoystick.ScreenPointOf(default)];
        Touch(thumbs);
        Touch([.. thumbs.Select(thumb => thumb + new Vector2(0, 60))]);
        Frame(3);
        Assert.Equal((true, true), (Ticks[^1].MoveDirection.Y > 0, Ticks[^1].FireButton.IsDown));
        Troubleshooter.Instance!.ShowScreen();
        // The thumbs leave while the report covers the sticks. These must still learn of it, or
        // they would stay pushed.
        Touch();
        Frame(3);
        AssertRests(Ticks[^1]);
    }

    [Fact]
    public void Walking_and_aiming_with_an_offer_up_leave_no_garbage()
    {
        Land();
        InteractionPrompts.Instance!.ShowHackAutomaticTurretButton(Q.Me, "Turret");
        Input.Keys.Add(Key.W);
        Input.RightButton = true;
        // The array is made before the first measurement, so that it does not count as garbage
        // itself.
        var bytes = new long[200];
        for (var i = 0; i < bytes.Length; i++)
        {
            // The mouse moves by one pixel per frame, so that the aim has to be worked out anew.
            Input.Mouse = new(700 + i, 600);
            var before = GC.GetAllocatedBytesForCurrentThread();
            Frame();
            bytes[i] = GC.GetAllocatedBytesForCurrentThread() - before;
        }

        // Most frames must allocate nothing. A few may do so, for example when an enemy wakes up or a foot touches the ground.
        Assert.Equal(0, bytes.Order().ElementAt(bytes.Length / 2));
    }

    /// <summary>
    /// Compares the packed forms, so the whole input that is sent counts, and not just the
    /// direction and the buttons.
    /// </summary>
    private static void AssertRests(Input input) => Assert.Equal(default(Input).Pack(), input.Pack());

    /// <summary>A new player can't dash yet, and reads where he learns it: for him this is the first key that does nothing.</summary>
    [Fact]
    public void Who_cannot_dash_yet_reads_where_he_learns_it()
    {
        Land();
        Strike(Key.Space);
        // The dash is still unlocked here, so the hint would be wrong. The next statement takes it
        // away by setting its level to 0.
        Assert.DoesNotContain("Learn this under Skills", Said());
        SkillTreeManager.Instance!.Skills.GetCurrentSkillTreeLinear(UpgradeTree.TypeSkillTree.Player)!.Upgrades
            .Single(static upgrade => upgrade.UpgradeLink is SkillTreeUpgradeDashUnlock).UpgradeLink.SetLevelUpgrade(0);
        Frame(70);
        Strike(Key.Space);
        Assert.Contains("Learn this under Skills", Said());

        static IEnumerable<string> Said() => Scenes.FindAll<FloatingText>().Select(static text => text.Top);
    }
}
