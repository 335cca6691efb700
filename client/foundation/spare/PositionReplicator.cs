/*
 * Copies the position of TargetTransform to its own node whenever the base class calls Copy.
 */
namespace Draskel.Client;

public sealed class PositionReplicator : PeriodicCopier
{
    public bool IsLocal { get; init; }
    public required Node TargetTransform { get; init; }

    protected override void Copy()
    {
        // Local positions count from each node's own parent, so under different parents the two
        // nodes can stand apart in the world.
        if (IsLocal) Node.LocalPosition = TargetTransform.LocalPosition;
        else Node.Position = TargetTransform.Position;
    }
}
