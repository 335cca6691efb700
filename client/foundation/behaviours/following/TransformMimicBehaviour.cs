namespace Draskel.Client;

/// <summary>Moves <c>Destination</c> to where <c>Source</c> is, and turns it alike.</summary>
public sealed class TransformMimicBehaviour : Component
{
    public Node? Source { get; set; }

    /// <summary>Null: the component's own node.</summary>
    public Node? Destination { get; set; }

    /// <summary>How far the destination stands from the source, in the directions of the component's own node.</summary>
    public Vector3 Offset { get; set; }
    public bool CopyPosition { get; init; } = true;
    public bool LerpPosition { get; set; }
    public float LerpPositionSpeed { get; init; } = 21;
    public bool CopyRotation { get; init; } = true;
    public bool LerpRotation { get; init; }
    public float LerpRotationSpeed { get; init; } = 50;

    /// <summary>True: the destination's x stays at <c>ConstantX</c>, whatever the source does. The same goes for y and z.</summary>
    public bool UseConstantX { get; set; }
    public bool UseConstantY { get; set; }
    public bool UseConstantZ { get; set; }
    public float ConstantX { get; set; }
    public float ConstantY { get; set; }
    public float ConstantZ { get; set; }

    protected override void OnStarted() => Destination ??= Node;

    protected override void OnFrame()
    {
        if (!Source.Alive() || !Destination.Alive()) return;
        if (CopyPosition)
            Destination.Position = Vector3.Lerp(Destination.Position, Target(Source), Share(LerpPosition, LerpPositionSpeed));
        if (CopyRotation)
            Destination.Rotation = Quaternion.Lerp(Destination.Rotation, Source.Rotation, Share(LerpRotation, LerpRotationSpeed));
    }

    private static float Share(bool eases, float speed) => eases ? Math.Clamp(speed * Clock.Delta, 0, 1) : 1;

    private Vector3 Target(Node followed)
    {
        var target = followed.Position + Vector3.Transform(Offset, Node.Rotation);
        return new(UseConstantX ? ConstantX : target.X, UseConstantY ? ConstantY : target.Y, UseConstantZ ? ConstantZ : target.Z);
    }
}
