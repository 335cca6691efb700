namespace Draskel.Client;

/// <summary>A helicopter that stays overhead. Only its shadow is seen, and the ropes that it lets down.</summary>
public sealed class HelicopterShadowController : Component
{
    private const byte Blurred = 26;

    private readonly List<HelicopterRope> _ropeInstances = [];

    public float RopeRollOutDuration { get; init; } = .9f;
    public float RopeRollUpDuration { get; init; } = 1;

    /// <summary>The height of a rope's pivot above the ground: first while the rope is rolled up, then while it hangs down.</summary>
    public float RolledUpRopeAltitude { get; init; } = 14;
    public float RolledOutRopeAltitude { get; init; } = 4;
    public required Node RopeParent { get; init; }

    public static Node Build()
    {
        var root = new Node("Helicopter shadow") { Active = false, LocalEuler = new(0, 90, 0) };

        // These three only touch: where shades overlap, the ground gets darker, and the shadow looks like a pile of paper.
        Shade(root, MarkShape.Disc, new(0, 0, .35f), .95f, 1.6f);
        Shade(root, MarkShape.Square, new(0, 0, -2.16f), .2f, .94f);
        Shade(root, MarkShape.Square, new(0, 0, -3.3f), .75f, .2f);

        // Fast blades let most of the light through.
        var blades = root.Hang(new RotationBehaviour { RotationSpeed = new(0, 900, 0) }).Node;
        Shade(blades, MarkShape.Disc, default, 3, 3, Blurred);
        Shade(blades, MarkShape.Square, default, .13f, 3, Blurred);
        Shade(blades, MarkShape.Square, default, 3, .13f, Blurred);
        root.Add(new AudioSource { Clip = new("helicopter.far"), Loop = true, PlayWhenCreated = true, SpatialBlend = 1 });
        root.Add(new HelicopterShadowController { RopeParent = root.Pivot("Ropes") });
        return root;
    }

    /// <summary>Moves the shadow, which turns into its course on the way.</summary>
    public Tween Fly(Vector3 from, Vector3 to, float duration)
    {
        const float turnSpeed = 45;
        var heading = Angles.Rotation(0, (to - from).ToAngle(), 0);
        Node.Position = from;
        return Node.Move(to, duration).Ease(Ease.InOutSine)
            .OnUpdate(() => Node.Rotation = ViewPieces.RotateTowards(Node.Rotation, heading, turnSpeed * Clock.Delta));
    }

    public HelicopterRope? GetRope(string id) => _ropeInstances.Find(rope => rope.Id == id);

    public Tween RollOutRope(string id)
    {
        var rope = HelicopterRope.Below(RopeParent, id);
        _ropeInstances.Add(rope);
        rope.IsRopeRolledOut = true;
        rope.RopeRollPivot.Scale(0, RopeRollOutDuration).From(Vector3.One).Ease(Ease.InSine);
        return rope.RopePivot.Lift(RolledOutRopeAltitude, RopeRollOutDuration).From(RolledUpRopeAltitude);
    }

    public Tween? RollUpRope(string id)
    {
        if (GetRope(id) is not { } rope)
        {
            Log.Error($"No rope with id {id} found");
            return null;
        }

        rope.IsRopeRolledOut = false;
        Tweens.Kill(rope.RopePivot);
        return rope.RopePivot.Lift(RolledUpRopeAltitude, RopeRollUpDuration).From(RolledOutRopeAltitude);
    }

    private static void Shade(Node parent, MarkShape shape, Vector3 at, float halfWidth, float halfLength, byte darkness = 84)
    {
        var mark = parent.Hang(new GroundMark { Shape = shape, Color = new(40, 20, 60, darkness), Layer = 10 }, at);
        mark.Node.LocalScale = new(halfWidth, 1, halfLength);
    }
}

public sealed class HelicopterRope : Component
{
    public required string Id { get; init; }

    /// <summary>Holds the rope, and goes up and down with it.</summary>
    public required Node RopePivot { get; init; }

    /// <summary>Where the feet of a hanging player are.</summary>
    public required Node HangingPoint { get; init; }

    /// <summary>The coil at the rope's end, which unrolls on the way down.</summary>
    public required Node RopeRollPivot { get; init; }
    public bool IsRopeRolledOut { get; set; }

    public static HelicopterRope Below(Node parent, string id)
    {
        var pivot = parent.Pivot("Rope");
        var end = new Vector3(0, -2.9f, 0);
        pivot.Model("helicopter_rope", end);
        var rope = new HelicopterRope
        {
            Id = id, RopePivot = pivot, HangingPoint = pivot.Pivot("Hanging point", new(0, -3.8f, -.16f)),
            RopeRollPivot = pivot.Model("helicopter_rope_coil", end).Node,
        };
        pivot.Add(rope);
        return rope;
    }
}
