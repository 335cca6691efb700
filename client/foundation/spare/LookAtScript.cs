/*
 * Turns its node in each frame to face along Direction, which is given in world space and may have
 * any length.
 */
namespace Draskel.Client;

public sealed class LookAtScript : Component
{
    public Vector3 Direction { get; init; }

    protected override void OnFrame()
    {
        // Normalizing a zero vector would give NaN angles.
        if (Direction == Vector3.Zero) return;
        var way = Vector3.Normalize(Direction);
        // The pitch is negated, so a direction straight up, with a Y of 1, gives -90 degrees about
        // X.
        Node.Euler = new(-float.RadiansToDegrees(MathF.Asin(way.Y)), way.ToAngle(), 0);
    }
}
