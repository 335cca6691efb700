/*
 * Animates a folding wall as chains of tweens, in which each stage starts when a tween of the
 * stage before completes. OnCreated folds the wall, and it stays so until OnViewUpdate learns its
 * team, paints it and calls Deploy. EventKilled leads to Close, which runs the stages backwards
 * and ends in Vanish. Build nests the pivots so that each hinge turns about its own edge and the
 * outer parts follow the inner ones. Pose, Rise, Turn and Slide share the same constants, so the
 * fixed poses and the tweens meet at the same values.
 */
namespace Draskel.Client;

/// <summary>A wall that unfolds where a player has set it up. It folds up with a puff when it is shot to pieces, or when its time is over.</summary>
public sealed class WallShieldView : RaidObjectView
{
    /// <summary>
    /// Low and High are the heights of ModelPivot when folded and open, Short and Long are seconds,
    /// Slid is how far each end moves out along the wall, and Flap and Wing are the degrees by
    /// which the parts are folded in.
    /// </summary>
    private const float Low = .375f, High = .625f, Short = .1875f, Long = .25f, Slid = .2149128f, Flap = 135, Wing = 165;

    private static readonly Color Green = new(0, 255, 0), Red = new(255, 0, 0);

    /// <summary>
    /// Null until the team is known. This also makes the set-up in OnViewUpdate run only once.
    /// </summary>
    private bool? _isOurs;

    /// <summary>The node of the whole wall. In its parts, the y axis runs along the wall, and the x axis goes up.</summary>
    public required Node ModelPivot { get; init; }
    public required Node CenterBottomPartPivot { get; init; }
    public required Node CenterTopPartPivot { get; init; }
    public required Node CenterRightPartPivot { get; init; }
    public required Node CenterLeftPartPivot { get; init; }
    public required Node RightExtensionPivot { get; init; }
    public required Node LeftExtensionPivot { get; init; }
    public required Node ForceFieldPivot { get; init; }
    public required HealthDisplayer HealthDisplayer { get; init; }
    public required Flickerer Flickerer { get; init; }

    /// <summary>The parts in the colour of the wall's team.</summary>
    public required Renderer[] Sides { get; init; }
    public required Renderer ForceField { get; init; }

    public void SetClosed() => Pose(0, fieldSize: Vector3.Zero);
    public void SetDeployed() => Pose(1, fieldSize: Vector3.One);

    /// <summary>
    /// Takes .75 seconds in three stages of .25: the wall rises while its flaps open, then the
    /// wings swing out, then the ends slide and the force field spreads. The first stage waits for
    /// Rise because it outlasts the flaps, which need .1875. In later stages both sides take
    /// equally long, so one callback is enough.
    /// </summary>
    public void Deploy()
    {
        SetClosed();
        Turn(CenterBottomPartPivot, new(0, -Flap, 0), default, Short);
        Turn(CenterTopPartPivot, new(0, Flap, 0), default, Short);
        Rise(Low, High, Long).OnComplete(() =>
        {
            Turn(CenterRightPartPivot, new(Wing, 0, 0), default, Long);
            Turn(CenterLeftPartPivot, new(-Wing, 0, 0), default, Long).OnComplete(() =>
            {
                Slide(RightExtensionPivot, 0, -Slid);
                Slide(LeftExtensionPivot, 0, Slid);
                // The y axis runs along the wall, so a scale of 0 in y alone makes the field
                // spread from the middle to both sides at full height.
                ForceFieldPivot.Scale(Vector3.One, Long).From(new Vector3(1, 0, 1));
            });
        });
    }

    /// <summary>
    /// Starts from the open pose and goes through the stages of Deploy in reverse. Vanish comes
    /// after .25 + .25 + .1875 = .6875 seconds.
    /// </summary>
    public void Close()
    {
        SetDeployed();
        ForceFieldPivot.Scale(new Vector3(1, 0, 1), Long).From(Vector3.One);
        Slide(RightExtensionPivot, -Slid, 0);
        Slide(LeftExtensionPivot, Slid, 0).OnComplete(() =>
        {
            Turn(CenterRightPartPivot, default, new(Wing, 0, 0), Long);
            Turn(CenterLeftPartPivot, default, new(-Wing, 0, 0), Long).OnComplete(() =>
            {
                Turn(CenterBottomPartPivot, default, new(0, -Flap, 0), Long);
                Turn(CenterTopPartPivot, default, new(0, Flap, 0), Long);
                Rise(High, Low, Short).OnComplete(Vanish);
            });
        });
    }

    protected override void OnCreated() => SetClosed();

    protected override void OnStarted()
    {
        Hear<EventDamaged>(static e => e.DamageInfo.Target, _ => Flickerer.Flicker());
        HearTrue<EventKilled>(static e => e.Character, _ => Close());
    }

    /// <summary>Unfolds the wall in the colours of its team, as soon as the frame says which team that is.</summary>
    protected override void OnViewUpdate(Game game)
    {
        // Tries again in every update until both the PlayerLink and the GameManager are there. The
        // team has to be known first, since the colours and the unfolding depend on it.
        if (_isOurs != null || !game.Predicted.TryGet(Entity, out PlayerLink wall) || GameManager.Instance is not { } manager) return;
        _isOurs = manager.IsInSameTeamAsLocal(wall.TeamId);
        var color = _isOurs == true ? ViewPieces.Ours : ViewPieces.Theirs;
        foreach (var renderer in Sides) renderer.SharedMaterials = [ViewPieces.Painted(color)];
        ForceField.SharedMaterials = [new() { Blend = Blend.Transparent, Alpha = .35f, ["_BaseColor"] = color }];
        // Has to follow the painting above: the Flickerer was built with the sides' earlier
        // materials, and these have just been replaced.
        Flickerer.SetNewMatFlicker();
        HealthDisplayer.SetFillColor(_isOurs == true ? Green : Red);

        // Hides a wall that was destroyed before the player came: its entity may still be in the raid.
        if (game.Verified.IsDead(Entity)) Node.Active = false;
        else Deploy();
    }

    private void Vanish()
    {
        // Low is the height of the folded wall's middle, so the puff appears where the wall was
        // last seen.
        EffectLooks.Puff.PlayAt(Node.Position + Vector3.UnitY * Low);
        Node.Active = false;
    }

    /// <summary>
    /// Sets all parts at once, without tweens. A progress of 0 gives a height of .375, flaps at 135
    /// degrees, wings at 165 and the ends drawn in; 1 gives .625, all angles 0 and the ends moved
    /// out by Slid. The field has its own size, because it is hidden in the closed pose by a scale
    /// of 0 on all axes.
    /// </summary>
    private void Pose(float progress, Vector3 fieldSize)
    {
        ModelPivot.LocalPosition = new(0, float.Lerp(Low, High, progress), 0);
        CenterBottomPartPivot.LocalEuler = new(0, -Flap * (1 - progress), 0);
        CenterTopPartPivot.LocalEuler = new(0, Flap * (1 - progress), 0);
        CenterRightPartPivot.LocalEuler = new(Wing * (1 - progress), 0, 0);
        CenterLeftPartPivot.LocalEuler = new(-Wing * (1 - progress), 0, 0);
        RightExtensionPivot.LocalPosition = RightExtensionPivot.LocalPosition.SetY(-Slid * progress);
        LeftExtensionPivot.LocalPosition = LeftExtensionPivot.LocalPosition.SetY(Slid * progress);
        ForceFieldPivot.LocalScale = fieldSize;
    }

    private Tween Rise(float from, float to, float seconds) =>
        Tweens.To(ModelPivot, () => ModelPivot.LocalPosition.Y, y => ModelPivot.LocalPosition = new(0, y, 0), to, seconds).From(from);

    /// <summary>
    /// Sets the starting angle at once, so the turn doesn't depend on the pose the part was in.
    /// </summary>
    private static Tween Turn(Node part, Vector3 from, Vector3 to, float seconds)
    {
        part.LocalEuler = from;
        return part.LocalRotate(to, seconds);
    }

    private static Tween Slide(Node part, float from, float to) => Tweens.To(
        part, () => part.LocalPosition.Y, y => part.LocalPosition = part.LocalPosition.SetY(y), to, Long).From(from);

    [Template("thrown_wall")]
    private static Node Build()
    {
        // `half`: half of the wall's height. `middle`: half of its middle part's width. `wing`: the width of the part on each side of that.
        const float half = .6f, middle = .3f, wing = .42f;

        var root = new Node("Wall shield") { new EntityView() };
        var model = root.Pivot("Model");
        var frame = model.Pivot("Frame");
        // Turning by 90 degrees about z points the frame's x axis up and lays its y axis along the
        // wall. Flaps therefore fold about y and wings about x.
        frame.LocalEuler = new(0, 0, 90);
        var core = frame.Hang(new Renderer { Mesh = Panel(.16f, 2 * middle, .14f, dark: true) });
        var (bottom, top) = (frame.Pivot("Bottom"), frame.Pivot("Top"));
        // The wings hinge at the edges of the middle part, .3 from the centre, and their panels
        // are hung half a wing farther out. The ends are children of the wings, so they swing
        // along and only have to slide.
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
        // Hangs below the root and not below the model, so the bar keeps its height while the wall
        // rises and folds.
        root.Add(bar.Node);
        root.Add(new WallShieldView
        {
            ModelPivot = model, CenterBottomPartPivot = bottom, CenterTopPartPivot = top, CenterRightPartPivot = right,
            CenterLeftPartPivot = left, RightExtensionPivot = rightEnd, LeftExtensionPivot = leftEnd, ForceFieldPivot = field,
            HealthDisplayer = bar, Flickerer = root.Flickering([core, .. sides, .. ends]), Sides = sides, ForceField = light,
        });
        return root;
    }

    /// <summary>
    /// The sizes follow the axes of the turned frame: x is up, y along the wall and z its
    /// thickness.
    /// </summary>
    private static Mesh Panel(float up, float along, float thick, bool dark = false) =>
        Mesh.Built(shape => shape.Paint(dark ? 0x3A4256 : 0xF2F4F8, .5f).At(0, 0, 0).Box(up, along, thick, .02f));
}
