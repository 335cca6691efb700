namespace Draskel.Client;

/// Lets mouse and keys be the fingers on the controls: the mouse pushes the aim stick toward where it points, and keys hold those of items.
/// The keys of buttons stand where those are built: `Offers.Build`, `PlayerControlsManager.Build`.
public sealed class DesktopControls(PlayerControlsManager controls) : Component
{
    const string Preference = "walks_with_keys";
    const float Fires = .98f, Aims = .4f, HandHeight = 1;

    /// A weapon is raised before it fires: a click has to last this long to bring a shot.
    const float ShortestClickSeconds = .3f;

    /// From the press of an item's key until the raid says that the item is in use.
    const float SecondsToReach = .25f;

    readonly StickHand aim = new(controls.AimJoystick);
    readonly StickHand firstItem = new(controls.QuickActionJoystick_1), secondItem = new(controls.QuickActionJoystick_2);

    bool walksWithKeys, isFiring, isAiming, restsWeapon;
    float firesUntil, reachesUntil;

    // Before the raid's ticks, so that a press counts in its own frame.
    protected override void OnEnabled()
    {
        walksWithKeys = Prefs.Get(Preference, 0) == 1;
        Fingers.Stepped.Subscribe(this, Step);
    }

    protected override void OnDisabled()
    {
        Fingers.Stepped.Unsubscribe(Step);
        Keys.MoveRing = true;
    }

    void Step()
    {
        Keys.MoveRing = !(GameManager.IsInRaid && controls._controls.Active);

        // Who walks with keys wants to shoot at what stands behind the sticks, next time before his first step, too.
        var hasWalked = Fingers.TouchCount == 0 && (walksWithKeys || controls.WalkingKeys != Vector2.Zero);
        if (hasWalked != walksWithKeys) Prefs.Set(Preference, hasWalked ? 1 : 0);
        walksWithKeys = hasWalked;
        controls.MovementJoystick.Node.Get<Group>()!.BlocksHits = controls.AimJoystick.Node.Get<Group>()!.BlocksHits = !walksWithKeys;

        foreach (var finger in Fingers.All) Follow(finger);
        RestWeapon();
        Aim();
        Throw(firstItem, Key.D1, controls.Slot_1);
        Throw(secondItem, Key.D2, controls.Slot_2);
        ExplainDash();
    }

    /// Its button comes when it has been learnt, so until then nothing would answer.
    void ExplainDash()
    {
        const float overHead = 2.5f;
        if (!Keys.Down(Key.Space) && !Keys.Down(Key.Shift) || !controls.MovementJoystick.IsUsable()) return;
        if (SkillTreeManager.Instance is not { } skills || skills.UpgradeStats.DashAvailable || GameManager.Instance?.LocalView.OrNone() is not { } player) return;
        DamageNumbersDisplayer.Instance?.DisplayHint("Learn this under Skills", player.Node.Position + overHead * Vector3.UnitY);
    }

    /// A press that began on the world goes on when the mouse passes over a button.
    void Follow(Finger finger)
    {
        if (finger.Index == Finger.RightButton) isAiming = finger.Active;
        if (finger.Index != Finger.LeftButton) return;
        isFiring = finger.WentDown ? UiHits.Front(finger.Position) == null : isFiring && finger.Active;
        if (!isFiring || !finger.WentDown) return;
        firesUntil = Clock.Time + ShortestClickSeconds;
        restsWeapon = false;
    }

    /// Whoever reaches for an item in the middle of a burst gets to use it: the next shot would break that off.
    /// Afterwards he shoots on, or at once if he pulls the trigger anew.
    void RestWeapon()
    {
        if (Reaches(Key.D1, controls.Slot_1) || Reaches(Key.D2, controls.Slot_2)) (restsWeapon, reachesUntil) = (true, Clock.Time + SecondsToReach);
        else if (Clock.Time > reachesUntil && !PlayerControlsManager.UsesItem) restsWeapon = false;

        static bool Reaches(Key key, QuickActionSlot slot) => Keys.Held(key) && slot.Item != null;
    }

    void Aim()
    {
        var push = restsWeapon ? 0 : isFiring || Clock.Time < firesUntil ? Fires : isAiming ? Aims : 0;
        if (push > 0 && TryFindCursor(out var way)) aim.Push(Vector2.Normalize(way) * push);
        else aim.Lift();
    }

    /// The stick's rim is as far as the item can be thrown.
    static void Throw(StickHand hand, Key key, QuickActionSlot slot)
    {
        if (Keys.Held(key) && slot.Item is { } item && TryFindCursor(out var way)) hand.Push(way / Math.Max(1, item.MaxRange.ToFloat()));
        else hand.Lift();
    }

    /// From the character to the place under the mouse, at the height of his hands.
    static bool TryFindCursor(out Vector2 way)
    {
        way = default;
        if (CameraRig.Game.OrNone() is not { } camera) return false;
        var sight = camera.ThroughPixel(Fingers.Cursor);
        if (sight.Direction.Y >= 0) return false;
        var from = CameraRig.Subject.OrNone()?.Position ?? Vector3.Zero;
        way = (sight.At((from.Y + HandHeight - sight.Origin.Y) / sight.Direction.Y) - from).XZ();
        return way != Vector2.Zero;
    }

    /// A finger that lands in the middle of a stick.
    sealed class StickHand(Joystick stick)
    {
        readonly PointerEvent finger = new();
        bool isDown;

        public void Push(Vector2 push)
        {
            if (!stick.IsUsable())
            {
                Lift();
                return;
            }
            if (!isDown) stick.OnPointerDown(At(Vector2.Zero));
            stick.OnDrag(At(push));
            isDown = true;
        }

        public void Lift()
        {
            if (isDown) stick.OnPointerUp(finger);
            isDown = false;
        }

        PointerEvent At(Vector2 push)
        {
            finger.Position = stick.ScreenPointOf(push);
            return finger;
        }
    }
}
