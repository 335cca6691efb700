namespace Draskel.Client;

public sealed class IgnoreParentRotationBehaviour : Component
{
    /// <summary>Degrees.</summary>
    public Vector3 _worldRotation { get; init; }

    protected override void OnFrame() => Node.Euler = _worldRotation;
}
