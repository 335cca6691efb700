namespace Draskel.Client;

/// <summary>Plays with mouse and keys by moving the touch sticks: the mouse pushes the aim stick toward its cursor, and keys hold the sticks of items. The keys
/// of buttons are set where those are built, as in <c>InteractionPrompts.Build</c> and <c>PlayerControlsManager.Build</c>.</summary>
public sealed class DesktopControls(PlayerControlsManager controls) : Component
{
    const string Preference = "walks_with_keys";
    const float Fires = .98f, Aims = .4f, HandHeight = 1;

    /// <summary>A weapon is raised before it fires: a click has to last this long to bring a shot.</summary>
    const float ShortestClickSeconds = .3f;

    /// <summary>While an item's key is held, the weapon neither aims nor fires. This is how long that lasts after the key is released, unless the player clicks
    /// to fire. By then, the raid shows whether the item is in use.</summary>
    const float SecondsToReach = .25f;

    readonly VirtualFinger aim = new(controls.AimJoystick);
    readonly VirtualFinger firstItem = new(controls.QuickActionJoystick_1), secondItem = new(controls.QuickActionJoystick_2);

    bool walksWithKeys, isFiring, isAiming, restsWeapon;
    float firesUntil, reachesUntil;

    // `Stepped` is raised before the raid's ticks, so that a press counts in its own frame.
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

        // The touch sticks take no clicks from a player who walks with keys, so he can shoot at what lies behind them. This is saved for his next raid.
        var hasWalked = Fingers.TouchCount == 0 && (walksWithKeys || controls.WalkingKeys != Vector2.Zero);
        if (hasWalked != walksWithKeys) Prefs.Set(Preference, hasWalked ? 1 : 0);
        walksWithKeys = hasWalked;
        controls.MovementJoystick.Node.Get<FadeGroup>()!.BlocksHits = controls.AimJoystick.Node.Get<FadeGroup>()!.BlocksHits = !walksWithKeys;

        foreach (var finger in Fingers.All) Follow(finger);
        RestWeapon();
        Aim();
        Throw(firstItem, Key.D1, controls.Slot_1);
        Throw(secondItem, Key.D2, controls.Slot_2);
        ExplainDash();
    }

    /// <summary>Explains the key of a dash that isn't learnt yet: there is no button for it, so nothing else would answer.</summary>
    void ExplainDash()
    {
        const float overHead = 2.5f;
        if (!Keys.Down(Key.Space) && !Keys.Down(Key.Shift) || !controls.MovementJoystick.IsUsable()) return;
        if (SkillTreeManager.Instance is not { } skills || skills.UpgradeStats.DashAvailable) return;
        if (GameManager.Instance?.LocalView.OrNone() is not { } player) return;
        DamageNumbersDisplayer.Instance?.DisplayHint("Learn this under Skills", player.Node.Position + overHead * Vector3.UnitY);
    }

    /// <summary>Reads the mouse buttons. The left one fires if it was pressed over the world, and goes on when the cursor passes over a button of the
    /// HUD.</summary>
    void Follow(Finger finger)
    {
        if (finger.Index == Finger.RightButton) isAiming = finger.Active;
        if (finger.Index != Finger.LeftButton) return;
        isFiring = finger.WentDown ? UiHits.Front(finger.Position) == null : isFiring && finger.Active;
        if (!isFiring || !finger.WentDown) return;
        firesUntil = Clock.Time + ShortestClickSeconds;
        restsWeapon = false;
    }

    /// <summary>Lets the weapon rest while the player uses an item, because a shot would interrupt that. Afterwards, it goes on firing if the mouse button is
    /// still held. A new press of that button ends the rest, unless the item's key is still held.</summary>
    void RestWeapon()
    {
        if (Reaches(Key.D1, controls.Slot_1) || Reaches(Key.D2, controls.Slot_2))
        {
            restsWeapon = true;
            reachesUntil = Clock.Time + SecondsToReach;
        }
        else if (Clock.Time > reachesUntil && !PlayerControlsManager.UsesItem) restsWeapon = false;

        static bool Reaches(Key key, QuickActionSlot slot) => Keys.Held(key) && slot.Item != null;
    }

    void Aim()
    {
        var push = restsWeapon ? 0
            : isFiring || Clock.Time < firesUntil ? Fires
            : isAiming ? Aims
            : 0;
        if (push > 0 && TryFindCursor(out var way)) aim.Push(Vector2.Normalize(way) * push);
        else aim.Lift();
    }

    /// <summary>Aims an item at the cursor: the stick's rim stands for the item's greatest range.</summary>
    static void Throw(VirtualFinger hand, Key key, QuickActionSlot slot)
    {
        if (Keys.Held(key) && slot.Item is { } item && TryFindCursor(out var way)) hand.Push(way / Math.Max(1, item.MaxRange.ToFloat()));
        else hand.Lift();
    }

    /// <summary><c>way</c>: from the character to the place under the mouse, at the height of his hands.</summary>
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

    /// <summary>Moves a stick like a finger that has landed in its middle.</summary>
    sealed class VirtualFinger(Joystick stick)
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
