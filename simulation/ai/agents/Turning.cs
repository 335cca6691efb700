/*
 * Turns a transform toward a direction, by a limited step or at once, and then removes any tilt.
 * If the direction yields no rotation, the heading stays and only the tilt goes.
 */
namespace Draskel.Simulation;

/// <summary>Turns agents about the vertical axis only, so that they stand upright.</summary>
internal static class Turning
{
    /// <summary>
    /// The limit holds for one call: with 10, a level turn of 90 degrees takes nine calls.
    /// </summary>
    public static void TurnToward(this ref Transform3D transform, FixedVector3 direction, Fixed mostDegrees)
    {
        if (FixedQuaternion.TryLookRotation(direction, out var look))
            transform.Rotation = FixedQuaternion.RotateTowards(transform.Rotation, look, mostDegrees);
        transform.StandUpright();
    }

    public static void Face(this ref Transform3D transform, FixedVector3 direction)
    {
        if (FixedQuaternion.TryLookRotation(direction, out var look)) transform.Rotation = look;
        transform.StandUpright();
    }

    /// <summary>
    /// With X and Z at 0, only Y and W remain, which describe a turn about the vertical axis.
    /// </summary>
    private static void StandUpright(this ref Transform3D transform) => (transform.Rotation.X, transform.Rotation.Z) = (0, 0);
}
