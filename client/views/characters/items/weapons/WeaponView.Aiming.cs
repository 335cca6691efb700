namespace Draskel.Client;

// What follows the owner's rig: the trigger, the laser and the light.
public partial class WeaponView
{
    /// <summary>How long a weapon takes to come up before it is aimed.</summary>
    public const float RaisingSeconds = .1f;

    /// <summary>How many shots in a row may be missing until continuous fire counts as over.</summary>
    const float MissedShots = 2;

    CharacterView? _ownerCharacterView;
    float _laserLength, lastShotTime, raisedAt = float.NegativeInfinity;

    /// <summary>Whether effects that last from shot to shot go on. <c>IsInUse</c> can't tell: a tap on the trigger is over before it becomes true.</summary>
    protected bool KeepsFiring =>
        Clock.Time - lastShotTime <= MissedShots / Config.FireRate.ToFloat() && _ownerCharacterView is not { IsReloading: true };

    protected virtual void OnOwnerAimingStateChanged(bool isAiming) => ShowSights(isAiming, _ownerCharacterView!.IsReloading);

    protected virtual void OnOwnerReloadingStateChanged(bool isReloading) => ShowSights(_ownerCharacterView!.IsAiming, isReloading);

    protected override void OnFrame()
    {
        if (_ownerCharacterView is not { } rig) return;
        var isRaised = rig.IsAiming && Clock.Time - rig.AimingStartTime > RaisingSeconds;
        IsInUse = isRaised && !rig.IsReloading && IsTriggerHeld;
    }

    /// <summary>A weapon that is put away doesn't go on humming when it comes back.</summary>
    protected override void OnDisabled()
    {
        if (this.Alive()) IsInUse = false;
    }

    protected override void OnFixedStep()
    {
        if (Laser is not { Enabled: true, Node.Active: true }) return;

        // A rolling character turns his weapon with him, so the laser waits until it is up again.
        if (_ownerCharacterView?.IsBusy(CharacterView.Busy.Dashing) == true) raisedAt = Clock.Time;
        Laser.Points[1] = Clock.Time - raisedAt > RaisingSeconds
            ? new(0, 0, FreeLength(Muzzle.Forward, _laserLength) / Laser.Node.Scale.Z)
            : default;
    }

    /// <summary>The stick only tells what the local player does. For all others the frame is read.</summary>
    bool IsTriggerHeld => IsLocal
        ? PlayerControlsManager.Instance?.AimJoystick.Direction.Length() > LocalInput.FireThreshold
        : Q.IsRunning && Q.FP.TryGet(Owner, out PlayerCharacter character) && (character.IsTryingToUseWeapon || character.IsUsingWeapon);

    void FollowRig()
    {
        _ownerCharacterView = OwnerView?.Node.InChildren<CharacterView>(inactive: true);
        _ownerCharacterView?.OnAimingStateChangedEvent.Subscribe(this, OnOwnerAimingStateChanged);
        _ownerCharacterView?.OnReloadingStateChangedEvent.Subscribe(this, OnOwnerReloadingStateChanged);

        // The owner may be aiming already.
        if (_ownerCharacterView is { } rig) ShowSights(rig.IsAiming, rig.IsReloading);
    }

    void ShowSights(bool isAiming, bool isReloading)
    {
        if (IsAlly && Laser != null)
        {
            // Until the weapon is up, the laser would point where nobody aims.
            if (!Laser.Enabled)
            {
                raisedAt = Clock.Time;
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
