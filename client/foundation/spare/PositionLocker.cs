namespace Draskel.Client;

/// <summary>Keeps its node at the place where it was when this component started.</summary>
public sealed class PositionLocker : Component
{
    Vector3 position;

    protected override void OnStarted() => position = Node.Position;
    protected override void OnFrame() => Node.Position = position;
}
