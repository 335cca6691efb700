namespace Draskel.Client;

/// <summary>Turns by the same angle in each frame, however long the frame takes.</summary>
public sealed class RotateTheCamera : Component
{
    public Vector3 Axis { get; init; }
    public float Speed { get; init; }

    protected override void OnFrame() => Node.LocalRotation *= Angles.Rotation(Axis * Speed);
}
