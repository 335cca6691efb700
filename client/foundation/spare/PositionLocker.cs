namespace Draskel.Client;

/// <summary>Keeps its node at the place where it was when this component started.</summary>
public sealed class PositionLocker : Component
{
    private Vector3 _position;

    protected override void OnStarted() => _position = Node.Position;
    protected override void OnFrame() => Node.Position = _position;
}
