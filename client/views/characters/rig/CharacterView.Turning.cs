namespace Draskel.Client;

// The raid turns him within a tick. His body takes a moment.
public sealed partial class CharacterView
{
    /// Degrees a second: half a turn is done when his weapon is up.
    const float TurningSpeed = 1800;

    Quaternion? facing;

    void Turn()
    {
        var wanted = Node.Parent!.Rotation;
        if (IsBusy(Busy.Moving | Busy.Assisting | Busy.Executing))
        {
            facing = Node.Rotation;
            return;
        }
        if (facing is not { } before || before == wanted)
        {
            // Mostly he goes straight on, or has turned a little.
            facing = wanted;
            return;
        }

        // Who aims points where he shoots, and a roll keeps its way.
        var isAiming = IsAiming && Clock.Time - AimingStartTime > WeaponView.RaisingSeconds;
        var step = IsBusy(Busy.Dashing) ? 0 : TurningSpeed * Clock.Delta;
        facing = isAiming ? wanted : ViewPieces.RotateTowards(before, wanted, step);
        Node.Rotation = facing.Value;
    }
}
