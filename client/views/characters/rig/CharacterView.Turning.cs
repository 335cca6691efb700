namespace Draskel.Client;

// Turns the figure smoothly. In the simulation, a character turns within one tick.
public sealed partial class CharacterView
{
    /// <summary>Degrees a second. At this speed, half a turn takes as long as raising the weapon.</summary>
    private const float TurningSpeed = 1800;

    private Quaternion? _facing;

    private void Turn()
    {
        var wanted = Node.Parent!.Rotation;
        if (IsBusy(Busy.Moving | Busy.Assisting | Busy.Executing))
        {
            _facing = Node.Rotation;
            return;
        }
        if (_facing is not { } before || before == wanted)
        {
            // The first frame, or no turn, as in most frames: the node needn't be touched.
            _facing = wanted;
            return;
        }

        // A character that aims turns at once, so that it points where it shoots. While it dashes, it keeps its direction.
        var isAiming = IsAiming && Clock.Time - AimingStartTime > WeaponView.RaisingSeconds;
        var step = IsBusy(Busy.Dashing) ? 0 : TurningSpeed * Clock.Delta;
        _facing = isAiming ? wanted : ViewPieces.RotateTowards(before, wanted, step);
        Node.Rotation = _facing.Value;
    }
}
