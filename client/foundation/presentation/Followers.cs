/*
 * Keeps nodes, texts and lines in step with something else: another object, the camera, a fixed
 * value or their own starting place. Most of the work is done in OnFrame, which writes the value
 * anew, so a change made elsewhere to the same property is soon overwritten. Replicator holds the
 * timing for its subclasses, which only supply Copy. The other components have no pause between
 * their updates.
 */
namespace Draskel.Client;

/// Puts one thing where another one is.
public sealed class TransformMimicBehaviour : Component
{
    public Node? source { get; set; }

    /// Itself if nothing is set.
    public Node? destination { get; set; }
    public Vector3 offset { get; init; }
    public bool _copyPosition { get; init; } = true;
    public bool lerpPosition { get; set; }
    public float _lerpPositionSpeed { get; init; } = 21;
    public bool _copyRotation { get; init; } = true;
    public bool _lerpRotation { get; init; }
    public float _lerpRotationSpeed { get; init; } = 50;

    /// Held whatever the source does.
    public float? constantX { get; set; }
    public float? constantY { get; set; }
    public float? constantZ { get; set; }

    /// <summary>
    /// A destination set before the start is kept.
    /// </summary>
    protected override void OnStarted() => destination ??= Node;

    protected override void OnFrame()
    {
        if (!source.Alive() || !destination.Alive()) return;
        if (_copyPosition)
        {
            // The offset is turned by this node's rotation, not the source's. Position comes
            // before rotation, so a node that moves itself uses its rotation from before this
            // frame's copy.
            var target = source!.Position + Vector3.Transform(offset, Node.Rotation);
            // Applied after the offset, so a constant axis ignores both source and offset.
            target = new(constantX ?? target.X, constantY ?? target.Y, constantZ ?? target.Z);
            // The share is capped at 1 so that a long frame can't overshoot: at speed 21, a frame
            // of .02 s covers .42 of the way, and one of .05 s all of it.
            destination!.Position = lerpPosition ? Vector3.Lerp(destination.Position, target, Math.Min(1, _lerpPositionSpeed * Clock.Delta)) : target;
        }
        if (_copyRotation)
            destination!.Rotation = _lerpRotation
                ? Quaternion.Lerp(destination.Rotation, source!.Rotation, Math.Min(1, _lerpRotationSpeed * Clock.Delta))
                : source!.Rotation;
    }
}

/// Does something again and again, with a pause between.
public abstract class Replicator : Component
{
    float _lastUpdateTimestamp;

    /// Seconds.
    public float UpdateRate { get; init; }

    protected abstract void Copy();

    protected override void OnFrame()
    {
        // Counted from the last copy, and the overrun isn't made up: with a rate of .1 and frames
        // of .04 s, it copies every .12 s.
        if (Clock.Time - _lastUpdateTimestamp <= UpdateRate) return;
        _lastUpdateTimestamp = Clock.Time;
        Copy();
    }
}

public sealed class PositionReplicator : Replicator
{
    public bool IsLocal { get; init; }
    public required Node TargetTransform { get; init; }

    protected override void Copy()
    {
        // Local copies the numbers relative to each parent, so the two nodes coincide only if
        // their parents do.
        if (IsLocal) Node.LocalPosition = TargetTransform.LocalPosition;
        else Node.Position = TargetTransform.Position;
    }
}

public sealed class RotationReplicator : Replicator
{
    public required Node TargetTransform { get; init; }

    protected override void Copy() => Node.Rotation = TargetTransform.Rotation;
}

public sealed class TextReplicator : Replicator
{
    public Text? TextToReplicate { get; set; }

    /// <summary>
    /// An object initializer runs after this and can still set another rate.
    /// </summary>
    public TextReplicator() => UpdateRate = .1f;

    /// <summary>
    /// Copies at once and leaves the timestamp alone, so the next timed copy comes no later.
    /// </summary>
    public void UpdateText() => Copy();

    protected override void Copy()
    {
        if (TextToReplicate.OrNone() is { } other && Node.Get<Text>() is { } own) own.Value = other.Value;
    }
}

/// Goes through the same points as another line.
public sealed class LineRendererCopier : Component
{
    public bool _alpha { get; init; }
    public required Line lineRendererToCopy { get; init; }

    protected override void OnFrame()
    {
        var (own, other) = (Node.Get<Line>()!, lineRendererToCopy);
        // Adds and removes no points: with 5 own points and 3 in the other line, the last 2 stay
        // as they are.
        for (var i = 0; i < Math.Min(own.Points.Count, other.Points.Count); i++) own.Points[i] = other.Points[i];
        if (_alpha) (own.Start, own.End) = (own.Start with { A = other.Start.A }, own.End with { A = other.End.A });
    }
}

/// Stays where it began.
public sealed class PositionLocker : Component
{
    Vector3 position;

    /// <summary>
    /// The place in the world, so a parent that moves later doesn't carry this node along.
    /// </summary>
    protected override void OnStarted() => position = Node.Position;
    protected override void OnFrame() => Node.Position = position;
}

public sealed class IgnoreParentPositionBehaviour : Component
{
    public Vector3 _worldPosition { get; init; }

    protected override void OnFrame() => Node.Position = _worldPosition;
}

public sealed class IgnoreParentRotationBehaviour : Component
{
    /// Degrees.
    public Vector3 _worldRotation { get; init; }

    protected override void OnFrame() => Node.Euler = _worldRotation;
}

/// Faces the same way as the camera, so that it is seen flat.
public sealed class LookAtCamera : Component
{
    protected override void OnFrame()
    {
        if (CameraRig.Game.Alive()) Node.Rotation = CameraRig.Game.Node.Rotation;
    }
}

public sealed class LookAtScript : Component
{
    public Vector3 _direction { get; init; }

    protected override void OnFrame()
    {
        var way = Vector3.Normalize(_direction);
        // The direction must have a length, or it can't be normalized. Upwards gives a negative
        // pitch: (0, 1, 1) has a Y of .707 once normalized, so X becomes -45 degrees.
        Node.Euler = new(-float.RadiansToDegrees(MathF.Asin(way.Y)), way.ToAngle(), 0);
    }
}
