namespace Draskel.Client;

// The raid turns a character within one tick. Its figure takes a moment.
public sealed partial class CharacterView
{
    /// <summary>Degrees a second: half a turn is done when the weapon is up.</summary>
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
            // Most of the time the character goes straight on.
            facing = wanted;
            return;
        }

        // A character that aims points where it shoots, and one that rolls keeps its direction.
        var isAiming = IsAiming && Clock.Time - AimingStartTime > WeaponView.RaisingSeconds;
        var step = IsBusy(Busy.Dashing) ? 0 : TurningSpeed * Clock.Delta;
        facing = isAiming ? wanted : ViewPieces.RotateTowards(before, wanted, step);
        Node.Rotation = facing.Value;
    }
}
