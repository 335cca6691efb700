/*
 * Copies the world rotation of TargetTransform to its own node whenever the base class calls Copy.
 */
namespace Draskel.Client;

public sealed class RotationReplicator : PeriodicCopier
{
    public required Node TargetTransform { get; init; }

    protected override void Copy() => Node.Rotation = TargetTransform.Rotation;
}
