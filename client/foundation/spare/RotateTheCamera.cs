namespace Draskel.Client;

/// <summary>Turns by the same angle in each frame, however long the frame takes.</summary>
public sealed class RotateTheCamera : Component
{
    public Vector3 axis { get; init; }
    public float speed { get; init; }

    protected override void OnFrame() => Node.LocalRotation *= Angles.Rotation(axis * speed);
}
