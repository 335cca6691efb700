namespace Draskel.Client;

public sealed class IgnoreParentPositionBehaviour : Component
{
    public Vector3 _worldPosition { get; init; }

    protected override void OnFrame() => Node.Position = _worldPosition;
}
