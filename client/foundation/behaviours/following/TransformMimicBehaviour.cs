namespace Draskel.Client;

/// <summary>Moves <c>destination</c> to where <c>source</c> is, and turns it alike.</summary>
public sealed class TransformMimicBehaviour : Component
{
    public Node? source { get; set; }

    /// <summary>Null: the component's own node.</summary>
    public Node? destination { get; set; }

    /// <summary>How far the destination stands from the source, in the directions of the component's own node.</summary>
    public Vector3 offset { get; set; }
    public bool _copyPosition { get; init; } = true;
    public bool lerpPosition { get; set; }
    public float _lerpPositionSpeed { get; init; } = 21;
    public bool _copyRotation { get; init; } = true;
    public bool _lerpRotation { get; init; }
    public float _lerpRotationSpeed { get; init; } = 50;

    /// <summary>True: the destination's x stays at <c>constantX</c>, whatever the source does. The same goes for y and z.</summary>
    public bool useConstantX { get; set; }
    public bool useConstantY { get; set; }
    public bool useConstantZ { get; set; }
    public float constantX { get; set; }
    public float constantY { get; set; }
    public float constantZ { get; set; }

    protected override void OnStarted() => destination ??= Node;

    protected override void OnFrame()
    {
        if (!source.Alive() || !destination.Alive()) return;
        if (_copyPosition)
            destination.Position = Vector3.Lerp(destination.Position, Target(source), Share(lerpPosition, _lerpPositionSpeed));
        if (_copyRotation)
            destination.Rotation = Quaternion.Lerp(destination.Rotation, source.Rotation, Share(_lerpRotation, _lerpRotationSpeed));
    }

    static float Share(bool eases, float speed) => eases ? Math.Clamp(speed * Clock.Delta, 0, 1) : 1;

    Vector3 Target(Node followed)
    {
        var target = followed.Position + Vector3.Transform(offset, Node.Rotation);
        return new(useConstantX ? constantX : target.X, useConstantY ? constantY : target.Y, useConstantZ ? constantZ : target.Z);
    }
}
