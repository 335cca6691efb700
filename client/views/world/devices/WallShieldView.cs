namespace Draskel.Client;

/// <summary>A wall that unfolds where a player has set it up. It folds up with a puff when it is shot to pieces, or when its time is over.</summary>
public sealed class WallShieldView : RaidObjectView
{
    const float Low = .375f, High = .625f, Short = .1875f, Long = .25f, Slid = .2149128f, Flap = 135, Wing = 165;

    static readonly Color green = new(0, 255, 0), red = new(255, 0, 0);

    bool? isOurs;

    /// <summary>The node of the whole wall. In its parts, the y axis runs along the wall, and the x axis goes up.</summary>
    public required Node _modelPivot { get; init; }
    public required Node _centerBottomPartPivot { get; init; }
    public required Node _centerTopPartPivot { get; init; }
    public required Node _centerRightPartPivot { get; init; }
    public required Node _centerLeftPartPivot { get; init; }
    public required Node _rightExtensionPivot { get; init; }
    public required Node _leftExtensionPivot { get; init; }
    public required Node _forceFieldPivot { get; init; }
    public required HealthDisplayer _healthDisplayer { get; init; }
    public required Flickerer _flickerer { get; init; }

    /// <summary>The parts in the colour of the wall's team.</summary>
    public required Renderer[] Sides { get; init; }
    public required Renderer ForceField { get; init; }

    public void SetClosed() => Pose(0, fieldSize: Vector3.Zero);
    public void SetDeployed() => Pose(1, fieldSize: Vector3.One);

    public void Deploy()
    {
        SetClosed();
        Turn(_centerBottomPartPivot, new(0, -Flap, 0), default, Short);
        Turn(_centerTopPartPivot, new(0, Flap, 0), default, Short);
        Rise(Low, High, Long).OnComplete(() =>
        {
            Turn(_centerRightPartPivot, new(Wing, 0, 0), default, Long);
            Turn(_centerLeftPartPivot, new(-Wing, 0, 0), default, Long).OnComplete(() =>
            {
                Slide(_rightExtensionPivot, 0, -Slid);
                Slide(_leftExtensionPivot, 0, Slid);
                _forceFieldPivot.Scale(Vector3.One, Long).From(new Vector3(1, 0, 1));
            });
        });
    }

    public void Close()
    {
        SetDeployed();
        _forceFieldPivot.Scale(new Vector3(1, 0, 1), Long).From(Vector3.One);
        Slide(_rightExtensionPivot, -Slid, 0);
        Slide(_leftExtensionPivot, Slid, 0).OnComplete(() =>
        {
            Turn(_centerRightPartPivot, default, new(Wing, 0, 0), Long);
            Turn(_centerLeftPartPivot, default, new(-Wing, 0, 0), Long).OnComplete(() =>
            {
                Turn(_centerBottomPartPivot, default, new(0, -Flap, 0), Long);
                Turn(_centerTopPartPivot, default, new(0, Flap, 0), Long);
                Rise(High, Low, Short).OnComplete(Vanish);
            });
        });
    }

    protected override void OnCreated() => SetClosed();

    protected override void OnStarted()
    {
        Hear<EventDamaged>(static e => e.damageInfo.Target, _ => _flickerer.Flicker());
        HearTrue<EventKilled>(static e => e.character, _ => Close());
    }

    /// <summary>Unfolds the wall in the colours of its team, as soon as the frame says which team that is.</summary>
    protected override void OnViewUpdate(Game game)
    {
        if (isOurs != null || !game.Predicted.TryGet(Entity, out PlayerLink wall) || GameManager.Instance is not { } manager) return;
        isOurs = manager.IsInSameTeamAsLocal(wall.TeamID);
        var color = isOurs == true ? ViewPieces.Ours : ViewPieces.Theirs;
        foreach (var renderer in Sides) renderer.SharedMaterials = [ViewPieces.Painted(color)];
        ForceField.SharedMaterials = [new() { Blend = Blend.Transparent, Alpha = .35f, ["_BaseColor"] = color }];
        _flickerer.SetNewMatFlicker();
        _healthDisplayer.SetFillColor(isOurs == true ? green : red);

        // Hides a wall that was destroyed before the player came: its entity may still be in the raid.
        if (game.Verified.IsDead(Entity)) Node.Active = false;
        else Deploy();
    }

    void Vanish()
    {
        EffectLooks.Puff.PlayAt(Node.Position + Vector3.UnitY * Low);
        Node.Active = false;
    }

    void Pose(float progress, Vector3 fieldSize)
    {
        _modelPivot.LocalPosition = new(0, float.Lerp(Low, High, progress), 0);
        _centerBottomPartPivot.LocalEuler = new(0, -Flap * (1 - progress), 0);
        _centerTopPartPivot.LocalEuler = new(0, Flap * (1 - progress), 0);
        _centerRightPartPivot.LocalEuler = new(Wing * (1 - progress), 0, 0);
        _centerLeftPartPivot.LocalEuler = new(-Wing * (1 - progress), 0, 0);
        _rightExtensionPivot.LocalPosition = _rightExtensionPivot.LocalPosition.SetY(-Slid * progress);
        _leftExtensionPivot.LocalPosition = _leftExtensionPivot.LocalPosition.SetY(Slid * progress);
        _forceFieldPivot.LocalScale = fieldSize;
    }

    Tween Rise(float from, float to, float seconds) =>
        Tweens.To(_modelPivot, () => _modelPivot.LocalPosition.Y, y => _modelPivot.LocalPosition = new(0, y, 0), to, seconds).From(from);

    static Tween Turn(Node part, Vector3 from, Vector3 to, float seconds)
    {
        part.LocalEuler = from;
        return part.LocalRotate(to, seconds);
    }

    static Tween Slide(Node part, float from, float to) => Tweens.To(
        part, () => part.LocalPosition.Y, y => part.LocalPosition = part.LocalPosition.SetY(y), to, Long).From(from);

    [Template("thrown_wall")]
    static Node Build()
    {
        // `half`: half of the wall's height. `middle`: half of its middle part's width. `wing`: the width of the part on each side of that.
        const float half = .6f, middle = .3f, wing = .42f;

        var root = new Node("Wall shield") { new EntityView() };
        var model = root.Pivot("Model");
        var frame = model.Pivot("Frame");
        frame.LocalEuler = new(0, 0, 90);
        var core = frame.Hang(new Renderer { Mesh = Panel(.16f, 2 * middle, .14f, dark: true) });
        var (bottom, top) = (frame.Pivot("Bottom"), frame.Pivot("Top"));
        var (right, left) = (frame.Pivot("Right", new(0, -middle, 0)), frame.Pivot("Left", new(0, middle, 0)));
        var (rightEnd, leftEnd) = (right.Pivot("Right end"), left.Pivot("Left end"));
        Renderer[] sides =
        [
            bottom.Hang(new Renderer { Mesh = Panel(half - .08f, 2 * middle, .07f) }, new(-half / 2 - .04f, 0, 0)),
            top.Hang(new Renderer { Mesh = Panel(half - .08f, 2 * middle, .07f) }, new(half / 2 + .04f, 0, 0)),
            right.Hang(new Renderer { Mesh = Panel(2 * half - .1f, wing, .06f) }, new(0, -wing / 2, 0)),
            left.Hang(new Renderer { Mesh = Panel(2 * half - .1f, wing, .06f) }, new(0, wing / 2, 0)),
        ];
        Renderer[] ends =
        [
            rightEnd.Hang(new Renderer { Mesh = Panel(2 * half - .24f, .24f, .035f, dark: true) }, new(0, -wing + .12f, 0)),
            leftEnd.Hang(new Renderer { Mesh = Panel(2 * half - .24f, .24f, .035f, dark: true) }, new(0, wing - .12f, 0)),
        ];
        var field = frame.Pivot("Force field", new(0, 0, .07f));
        var light = field.Hang(new Renderer { Mesh = Panel(2 * half + .06f, 1.86f, .01f), CastShadows = false });
        var bar = HealthDisplayer.BuildAbove(1.6f);
        root.Add(bar.Node);
        root.Add(new WallShieldView
        {
            _modelPivot = model, _centerBottomPartPivot = bottom, _centerTopPartPivot = top, _centerRightPartPivot = right,
            _centerLeftPartPivot = left, _rightExtensionPivot = rightEnd, _leftExtensionPivot = leftEnd, _forceFieldPivot = field,
            _healthDisplayer = bar, _flickerer = root.Flickering([core, .. sides, .. ends]), Sides = sides, ForceField = light,
        });
        return root;
    }

    static Mesh Panel(float up, float along, float thick, bool dark = false) =>
        Mesh.Built(shape => shape.Paint(dark ? 0x3A4256 : 0xF2F4F8, .5f).At(0, 0, 0).Box(up, along, thick, .02f));
}
