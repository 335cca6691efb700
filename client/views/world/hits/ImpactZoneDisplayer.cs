namespace Draskel.Client;

/// <summary>Marks the ground where an attack will hit: a disc grows inside of a ring, and fills it in the moment of the hit. The node's scale is the ring's
/// diameter.</summary>
public sealed class ImpactZoneDisplayer : Component
{
    /// <summary>The diameter of the mark for grenades and mines.</summary>
    public const float UsualDiameter = 2.9f;

    private const float ShrinkSeconds = .375f;

    /// <summary>The colour of marks on the ground that warn of an attack.</summary>
    public static readonly Color Danger = new(255, 40, 30);

    private Tween? _tween;

    public float InnerZoneScaleFactor { get; init; } = 1;
    public required Node InnerZone { get; init; }

    /// <summary>Puts a new mark into the scene. Its inner disc stays empty until <c>Play</c>.</summary>
    public static ImpactZoneDisplayer At(Vector3 position, float diameter = 0, Node? parent = null)
    {
        var node = Content.New("ImpactZone", parent, position);
        node.LocalScale = new(diameter);
        return node.Get<ImpactZoneDisplayer>()!;
    }

    public void Paint(Color color)
    {
        foreach (var mark in Node.AllInChildren<GroundMark>()) mark.Color = color with { A = mark.Color.A };
    }

    public void Play(float duration, Ease ease, bool destroyOnComplete, float delay = 0)
    {
        _tween = InnerZone.Scale(InnerZoneScaleFactor, MathF.Max(0, duration)).Ease(ease).Delay(delay);
        if (destroyOnComplete) _tween.OnComplete(() => Node.Scale(0, ShrinkSeconds).OnKill(Node.Destroy));
    }

    /// <summary>Removes the mark at once.</summary>
    public void Stop()
    {
        _tween?.Kill();
        Node.Destroy();
    }

    [Template("ImpactZone")]
    private static Node Build()
    {
        var inner = new Node("Inner") { LocalScale = Vector3.Zero, Children = { Mark(MarkShape.Disc, 92, 1) } };
        return new("Impact zone")
        {
            new ImpactZoneDisplayer { InnerZone = inner }, Mark(MarkShape.Disc, 44, 0), inner, Mark(MarkShape.DashedRing, 245, 2),
        };
    }

    private static Node Mark(MarkShape shape, byte alpha, int layer) => new(shape.ToString())
    {
        LocalScale = new(.5f), Components = { new GroundMark { Shape = shape, Color = Danger with { A = alpha }, Layer = layer } },
    };
}
