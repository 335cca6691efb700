namespace Draskel.Client;

/// <summary>Plays with mouse and keys by moving the touch sticks: the mouse pushes the aim stick toward its cursor, and keys hold the sticks of items. The keys
/// of buttons are set where those are built, as in <c>InteractionPrompts.Build</c> and <c>PlayerControlsManager.Build</c>.</summary>
public sealed class DesktopControls(PlayerControlsManager controls) : Component
{
    private const string Preference = "walks_with_keys";
    private const float Fires = .98f, Aims = .4f, HandHeight = 1, FadeSeconds = .3f;

    /// <summary>Quick items lie above the right stick, as high as the character, where they cover enemies at whom he shoots. Without the stick, they lie this much
    /// lower, in the corner.</summary>
    private const float AboveCorner = 385;

    /// <summary>A weapon is raised before it fires: a click has to last this long to bring a shot.</summary>
    private const float ShortestClickSeconds = .3f;

    /// <summary>While an item's key is held, the weapon neither aims nor fires. This is how long that lasts after the key is released, unless the player clicks
    /// to fire. By then, the raid shows whether the item is in use.</summary>
    private const float SecondsToReach = .25f;

    private readonly VirtualFinger _aim = new(controls.AimJoystick);
    private readonly VirtualFinger _firstItem = new(controls.QuickActionJoystick1), _secondItem = new(controls.QuickActionJoystick2);

    private bool _walksWithKeys, _isFiring, _isAiming, _restsWeapon;
    private float _firesUntil, _reachesUntil;

    // `Stepped` is raised before the raid's ticks, so that a press counts in its own frame.
    protected override void OnEnabled()
    {
        _walksWithKeys = Prefs.Get(Preference, 0) == 1;
        Fingers.Stepped.Subscribe(this, Step);
    }

    protected override void OnDisabled()
    {
        Fingers.Stepped.Unsubscribe(Step);
        Keys.MoveRing = true;
    }

    private void Step()
    {
        Keys.MoveRing = !(GameManager.IsInRaid && controls.Controls.Active);

        NoticeWalkingKeys();
        Offer(controls.MovementJoystick);
        Offer(controls.AimJoystick);
        MoveItems();

        foreach (var finger in Fingers.All) Follow(finger);
        RestWeapon();
        Aim();
        Throw(_firstItem, Key.D1, controls.Slot1);
        Throw(_secondItem, Key.D2, controls.Slot2);
        ExplainDash();
    }

    /// <summary>The player walks with keys from his first step with them until he touches the screen. This is saved for his next raid.</summary>
    private void NoticeWalkingKeys()
    {
        var walksWithKeys = Fingers.TouchCount == 0 && (_walksWithKeys || controls.WalkingKeys != Vector2.Zero);
        if (walksWithKeys != _walksWithKeys) Prefs.Set(Preference, walksWithKeys ? 1 : 0);
        _walksWithKeys = walksWithKeys;
    }

    /// <summary>Shows a touch stick. While the player walks with keys, it vanishes and takes no clicks, so he sees what lies behind it and can shoot at
    /// it.</summary>
    private void Offer(Joystick stick)
    {
        var group = stick.Node.Get<FadeGroup>()!;
        group.BlocksHits = !_walksWithKeys;
        group.Alpha = ViewPieces.MoveTowards(group.Alpha, _walksWithKeys ? 0 : 1, Clock.Delta / FadeSeconds);

        // Pins keep clear of a stick, but not of one that has vanished.
        stick.Background.Active = group.Alpha > 0;
    }

    /// <summary>Moves the quick items into the corner while the right stick isn't there, and back above it.</summary>
    private void MoveItems()
    {
        // An item that a finger or the mouse aims must stay under it, or it would be thrown in another direction.
        if (Fingers.All.Count > 0) return;
        var items = controls.QuickButtonsParent;
        var height = ViewPieces.MoveTowards(items.Anchored.Y, _walksWithKeys ? -AboveCorner : 0, AboveCorner * Clock.Delta / FadeSeconds);
        items.Anchored = new(0, height);
    }

    /// <summary>Explains the key of a dash that isn't learnt yet: there is no button for it, so nothing else would answer.</summary>
    private void ExplainDash()
    {
        const float overHead = 2.5f;
        if (!Keys.Down(Key.Space) && !Keys.Down(Key.Shift) || !controls.MovementJoystick.IsUsable()) return;
        if (SkillTreeManager.Instance is not { } skills || skills.UpgradeStats.DashAvailable) return;
        if (GameManager.Instance?.LocalView.OrNone() is not { } player) return;
        DamageNumbersDisplayer.Instance?.DisplayHint("Learn this under Skills", player.Node.Position + overHead * Vector3.UnitY);
    }

    /// <summary>Reads the mouse buttons. The left one fires if it was pressed over the world, and goes on when the cursor passes over a button of the
    /// HUD.</summary>
    private void Follow(Finger finger)
    {
        if (finger.Index == Finger.RightButton) _isAiming = finger.Active;
        if (finger.Index != Finger.LeftButton) return;
        _isFiring = finger.WentDown ? UiHits.Front(finger.Position) == null : _isFiring && finger.Active;
        if (!_isFiring || !finger.WentDown) return;
        _firesUntil = Clock.Time + ShortestClickSeconds;
        _restsWeapon = false;
    }

    /// <summary>Lets the weapon rest while the player uses an item, because a shot would interrupt that. Afterwards, it goes on firing if the mouse button is
    /// still held. A new press of that button ends the rest, unless the item's key is still held.</summary>
    private void RestWeapon()
    {
        if (Reaches(Key.D1, controls.Slot1) || Reaches(Key.D2, controls.Slot2))
        {
            _restsWeapon = true;
            _reachesUntil = Clock.Time + SecondsToReach;
        }
        else if (Clock.Time > _reachesUntil && !PlayerControlsManager.UsesItem) _restsWeapon = false;

        static bool Reaches(Key key, QuickActionSlot slot) => Keys.Held(key) && slot.Item != null;
    }

    private void Aim()
    {
        var push = _restsWeapon ? 0
            : _isFiring || Clock.Time < _firesUntil ? Fires
            : _isAiming ? Aims
            : 0;
        if (push > 0 && TryFindCursor(out var way)) _aim.Push(Vector2.Normalize(way) * push);
        else _aim.Lift();
    }

    /// <summary>Aims an item at the cursor: the stick's rim stands for the item's greatest range.</summary>
    private static void Throw(VirtualFinger hand, Key key, QuickActionSlot slot)
    {
        if (Keys.Held(key) && slot.Item is { } item && TryFindCursor(out var way)) hand.Push(way / Math.Max(1, item.MaxRange.ToFloat()));
        else hand.Lift();
    }

    /// <summary><c>way</c>: from the character to the place under the mouse, at the height of his hands.</summary>
    private static bool TryFindCursor(out Vector2 way)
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
    private sealed class VirtualFinger(Joystick stick)
    {
        private readonly PointerEvent _finger = new();
        private bool _isDown;

        public void Push(Vector2 push)
        {
            if (!stick.IsUsable())
            {
                Lift();
                return;
            }
            if (!_isDown) stick.OnPointerDown(At(Vector2.Zero));
            stick.OnDrag(At(push));
            _isDown = true;
        }

        public void Lift()
        {
            if (_isDown) stick.OnPointerUp(_finger);
            _isDown = false;
        }

        private PointerEvent At(Vector2 push)
        {
            _finger.Position = stick.ScreenPointOf(push);
            return _finger;
        }
    }
}
