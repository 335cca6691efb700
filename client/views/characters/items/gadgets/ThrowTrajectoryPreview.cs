namespace Draskel.Client;

/// <summary>Shows the local player the arc along which his throw will go, and how far its effect will reach. It hangs below his view.</summary>
public sealed class ThrowTrajectoryPreview : SessionCallbacks
{
    private const int Pieces = 10;

    /// <summary>Degrees. If the <c>groundNormal</c> of <c>Show</c> leans further, the marker of the effect's reach is hidden, since it wouldn't lie
    /// flat.</summary>
    private const float SteepestGround = 5;

    private const float AboveGround = .05f;

    private EntityView? _emitter;

    public required Node DestinationTransform { get; init; }
    public required Line TrajectoryLine { get; init; }

    public bool IsVisible => TrajectoryLine.Node.Active;

    public static Node Build()
    {
        Color teal = new(63, 240, 208);
        var line = new Line { Width = .11f, Start = teal with { A = 60 }, End = teal };
        var marker = new Node("Marker")
        {
            Active = false,
            Components =
            {
                new GroundMark { Shape = MarkShape.Disc, Color = teal with { A = 50 } },
                new GroundMark { Shape = MarkShape.DashedRing, Color = teal, Layer = 1 },
            },
        };
        return new("Throw")
        {
            new ThrowTrajectoryPreview { TrajectoryLine = line, DestinationTransform = marker },
            new Node("Arc") { Active = false, Components = { line } },
            marker,
        };
    }

    /// <summary>Point <c>i</c> of an arc of <c>definition</c> pieces. Halfway the arc is <c>upwardFactor</c> above the straight line.</summary>
    public static Vector3 CalculateTrajectoryPosition(int i, Vector3 start, Vector3 end, float upwardFactor, int definition)
    {
        var t = i / (float)definition;
        return Vector3.Lerp(start, end, Math.Clamp(t, 0, 1)) + Vector3.UnitY * (4 * upwardFactor * t * (1 - t));
    }

    public void Show(QuickActionItemConfig config, Vector3 end, Vector3 groundNormal)
    {
        var start = Node.Position + Vector3.Transform(config.Offset.ToVector(), Node.Rotation);
        TrajectoryLine.Node.Active = true;
        TrajectoryLine.Points.Clear();
        for (var i = 0; i <= Pieces; i++)
            TrajectoryLine.Points.Add(CalculateTrajectoryPosition(i, start, end, config.UpwardFactor.ToFloat(), Pieces));

        DestinationTransform.LocalScale = new(config.Radius.ToFloat(), 1, config.Radius.ToFloat());
        DestinationTransform.Position = end + Vector3.UnitY * AboveGround;
        DestinationTransform.Active = groundNormal.Y >= groundNormal.Length() * MathF.Cos(float.DegreesToRadians(SteepestGround));
    }

    public void Hide()
    {
        TrajectoryLine.Points.Clear();
        TrajectoryLine.Node.Active = DestinationTransform.Active = false;
    }

    protected override void OnStarted() => _emitter = Node.InParents<EntityView>();

    /// <summary>Shows the arc while the player winds up for the throw: from the press of the button until the item leaves his hand.</summary>
    protected override void OnViewUpdate(Game game)
    {
        if (!TryShow(game) && IsVisible) Hide();
    }

    private bool TryShow(Game game)
    {
        if (_emitter is not { } view || !Q.IsMe(view.Entity)) return false;
        return TryShow<QuickActionItemSlot1>(game.Predicted, view.Entity) || TryShow<QuickActionItemSlot2>(game.Predicted, view.Entity);
    }

    private bool TryShow<TSlot>(Frame frame, EntityHandle thrower) where TSlot : unmanaged, IEquipmentSlot<TSlot>
    {
        if (!frame.Has<TSlot>(thrower)) return false;
        ref readonly var item = ref TSlot.ItemOf(ref frame.Ref<TSlot>(thrower));
        if (item.IsNull() || item.Config.Find(frame) is not QuickActionItemThrowableConfig config || config.MaxRange <= 0) return false;
        ref readonly var use = ref item.Data.QuickActionItem;
        if (!use.IsInUse || use.AnticipationTimer >= config.AnticipationDuration) return false;
        Show(config, (use.TargetDestination + config.DestinationOffset).ToVector(), Vector3.UnitY);
        return true;
    }
}
