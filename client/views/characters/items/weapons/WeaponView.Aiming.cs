namespace Draskel.Client;

// The weapon's trigger, laser and flashlight, which follow what the owner's character does.
public partial class WeaponView
{
    /// <summary>How long a character takes to raise his weapon before it points at the target.</summary>
    public const float RaisingSeconds = .1f;

    /// <summary>Continuous fire counts as over when the last shot is longer ago than this many times the usual time between two shots.</summary>
    private const float MissedShots = 2;

    private CharacterView? _ownerCharacterView;
    private float _laserLength, _lastShotTime, _raisedAt = float.NegativeInfinity;

    /// <summary>Whether the weapon still fires one shot after the other. If not, effects that last from shot to shot, such as a beam, end. <c>IsInUse</c> can't
    /// decide this: if the player only taps the trigger, it never becomes true.</summary>
    protected bool KeepsFiring =>
        Clock.Time - _lastShotTime <= MissedShots / Config.FireRate.ToFloat() && _ownerCharacterView is not { IsReloading: true };

    protected virtual void OnOwnerAimingStateChanged(bool isAiming) => ShowSights(isAiming, _ownerCharacterView!.IsReloading);

    protected virtual void OnOwnerReloadingStateChanged(bool isReloading) => ShowSights(_ownerCharacterView!.IsAiming, isReloading);

    protected override void OnFrame()
    {
        if (_ownerCharacterView is not { } rig) return;
        var isRaised = rig.IsAiming && Clock.Time - rig.AimingStartTime > RaisingSeconds;
        IsInUse = isRaised && !rig.IsReloading && IsTriggerHeld;
    }

    /// <summary>Ends the weapon's use when it is put away. Otherwise, its sound would go on when the player takes it out again.</summary>
    protected override void OnDisabled()
    {
        if (this.Alive()) IsInUse = false;
    }

    protected override void OnFixedStep()
    {
        if (Laser is not { Enabled: true, Node.Active: true }) return;

        // Hides the laser while the character dashes, and until he has raised the weapon again. The laser turns with his body, so it would point past the
        // target.
        if (_ownerCharacterView?.IsBusy(CharacterView.Busy.Dashing) == true) _raisedAt = Clock.Time;
        Laser.Points[1] = Clock.Time - _raisedAt > RaisingSeconds
            ? new(0, 0, FreeLength(Muzzle.Forward, _laserLength) / Laser.Node.Scale.Z)
            : default;
    }

    /// <summary>Whether the owner holds the trigger. The local player's is read from his controls, and that of all others from the frame.</summary>
    private bool IsTriggerHeld => IsLocal
        ? PlayerControlsManager.Instance?.AimJoystick.Direction.Length() > LocalInput.FireThreshold
        : Q.IsRunning && Q.FP.TryGet(Owner, out PlayerCharacter character) && (character.IsTryingToUseWeapon || character.IsUsingWeapon);

    private void FollowRig()
    {
        _ownerCharacterView = OwnerView?.Node.InChildren<CharacterView>(inactive: true);
        _ownerCharacterView?.OnAimingStateChangedEvent.Subscribe(this, OnOwnerAimingStateChanged);
        _ownerCharacterView?.OnReloadingStateChangedEvent.Subscribe(this, OnOwnerReloadingStateChanged);

        // Shows laser and flashlight now if the owner is aiming already.
        if (_ownerCharacterView is { } rig) ShowSights(rig.IsAiming, rig.IsReloading);
    }

    private void ShowSights(bool isAiming, bool isReloading)
    {
        if (IsAlly && Laser != null)
        {
            // The laser has no length at first: a longer one would point past the target until the weapon is raised.
            if (!Laser.Enabled)
            {
                _raisedAt = Clock.Time;
                Laser.Points[1] = default;
            }
            Laser.Enabled = isAiming && !isReloading;
        }
        FlashLight?.Enabled = isAiming;
    }

    /// <summary>How far a ray of <c>length</c> gets from the muzzle. 0: the muzzle sticks in a wall.</summary>
    protected float FreeLength(Vector3 way, float length, int mask = SceneRays.UsualMask)
    {
        var muzzle = Muzzle.Position;
        var body = OwnerNode.Position with { Y = muzzle.Y };
        var reach = Vector3.Distance(body, muzzle);
        if (reach > 0 && SceneRays.Cast(body, (muzzle - body) / reach, reach, out _)) return 0;
        return SceneRays.Cast(muzzle, way, length, out var hit, mask) ? hit.Distance : length;
    }
}
