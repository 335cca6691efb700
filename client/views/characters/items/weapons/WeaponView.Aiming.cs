namespace Draskel.Client;

// What follows the owner's rig: the trigger, the laser and the light.
public partial class WeaponView
{
    float _laserLength;

    protected override void OnFrame() => IsInUse = IsTriggerHeld;

    /// A weapon that is put away doesn't go on humming when it comes back.
    protected override void OnDisabled()
    {
        if (this.Alive()) IsInUse = false;
    }

    protected override void OnFixedStep()
    {
        if (Laser is { Enabled: true, Node.Active: true }) Laser.Points[1] = new(0, 0, FreeLength() / Laser.Node.Scale.Z);
    }

    /// The stick is this machine's, so it says nothing about anybody else.
    bool IsTriggerHeld => IsLocal
        ? PlayerControlsManager.Instance?.AimJoystick.Direction.Length() > LocalInput.FireThreshold
        : Q.IsRunning && Q.FP.TryGet(Owner, out PlayerCharacter character) && (character.IsTryingToUseWeapon || character.IsUsingWeapon);

    /// How far the laser gets. Nowhere, when the muzzle sticks in a wall.
    float FreeLength()
    {
        var muzzle = Muzzle.Position;
        var body = OwnerNode.Position with { Y = muzzle.Y };
        var reach = Vector3.Distance(body, muzzle);
        if (reach > 0 && SceneRays.Cast(body, (muzzle - body) / reach, reach, out _)) return 0;
        return SceneRays.Cast(muzzle, Muzzle.Forward, _laserLength, out var hit) ? hit.Distance : _laserLength;
    }
}
