using Draskel.Engine.Figures;

namespace Draskel.Client;

/// <summary>A dog or a drone that follows a player. A ring on the ground shows the colour of its team.</summary>
public abstract class CompanionView : RaidObjectView
{
    private GroundMark _ring = null!;

    public EntityHandle Owner { get; private set; }
    public required Animator Animator { get; init; }

    /// <summary>The companion belongs to the local player's team.</summary>
    protected bool IsOurs { get; private set; }

    protected abstract EntityHandle ReadOwner(Frame frame);

    /// <summary>Builds the companion's figure, which flashes when it is hit. <c>motion</c>: the file with its animations.</summary>
    protected static Animator Figure(Node parent, string kind, string motion)
    {
        var node = parent.Pivot("Figure");
        var mesh = Mesh.OfFigure(kind);
        var animator = new Animator { Controller = MotionController.Of(motion), Skeleton = new Skeleton(node, mesh) };
        var renderer = new Renderer { Mesh = mesh, Bones = animator.Skeleton.Bones };
        node.Add(renderer);
        node.Add(animator);
        node.Flickering(renderer);
        return animator;
    }

    /// <summary>The companion's speed as a share of its top speed, from 0 to 1.</summary>
    protected float Pace(Frame frame) => frame.TryGet(Entity, out NavMeshSteeringAgent agent) && agent.MaxSpeed > 0
        ? MathF.Min(1, agent.Velocity.ToVector().Length() / agent.MaxSpeed.ToFloat())
        : 0;

    protected override void OnCreated()
    {
        _ring = Node.Hang(new GroundMark { Shape = MarkShape.Ring, Color = Color.Blank }, size: .42f);
        Hear<EventDamaged>(static e => e.DamageInfo.Target, _ => Animator.Node.Get<Flickerer>()!.Flicker(IsOurs));
        HearTrue<EventKilled>(static e => e.Character, _ => Die());
    }

    protected override void OnStarted() => EffectLooks.Puff.PlayAt(Animator.Node.Position);

    protected override void OnViewUpdate(Game game)
    {
        if (Owner.IsNone) Owner = ReadOwner(game.Predicted);
        IsOurs = GameManager.Instance?.IsInSameTeamAsLocal(Entity) == true;
        _ring.Color = IsOurs ? ViewPieces.Ours : ViewPieces.Theirs;
    }

    protected virtual void Die() => _ring.Enabled = false;
}
