namespace Draskel.Client;

/// Turns by so many degrees in each frame, however long that is.
public sealed class RotateTheCamera : Component
{
    public Vector3 axis { get; init; }
    public float speed { get; init; }

    protected override void OnFrame() => Node.LocalRotation *= Angles.Rotation(axis * speed);
}
