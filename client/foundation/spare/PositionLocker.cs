namespace Draskel.Client;

/// <summary>Stays where it began.</summary>
public sealed class PositionLocker : Component
{
    Vector3 position;

    protected override void OnStarted() => position = Node.Position;
    protected override void OnFrame() => Node.Position = position;
}
