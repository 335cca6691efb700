namespace Draskel.Client;

public sealed class IgnoreParentRotationBehaviour : Component
{
    /// Degrees.
    public Vector3 _worldRotation { get; init; }

    protected override void OnFrame() => Node.Euler = _worldRotation;
}
