using System.Runtime.CompilerServices;

namespace Draskel.Lockstep;

/// Where an agent goes, and the way there.
[Component(FrameworkIndex = 6)]
public partial struct NavMeshPathfinder
{
    /// A new target this near to the old one changes nothing: many agents name theirs in every tick.
    private static readonly Fixed SameTarget = Fixed.Ratio(5, 100);

    [Names(typeof(NavAgentConfig))] public AssetGuid Config;
    [NotInPrototype] public AssetGuid Mesh;

    /// Always a point that the agent can reach. Without a goal: where the agent stands.
    [NotInPrototype] public FixedVector3 Target;

    /// The next point of the way.
    [NotInPrototype] public FixedVector3 SteeringPoint;

    /// How many points are left on the way, the target included. 0 from the arrival on.
    [NotInPrototype] public int CornersLeft;

    /// The points after the next one, as bends of the mesh. Longer ways are looked for again when these are used up.
    [NotInPrototype] public PathBends Bends;
    [NotInPrototype] public int BendsUsed;

    [NotInPrototype] public Bool32 HasGoal;

    /// The way to the target isn't known yet.
    [NotInPrototype] public Bool32 NeedsWay;

    /// The triangle of the mesh in which the agent was last. It saves a search.
    [NotInPrototype] public int Triangle;

    /// Others stand around the target already: the agent waits beside them.
    [NotInPrototype] public Bool32 HasNoRoom;

    /// Where the agent last made progress.
    [NotInPrototype] public FixedVector2 GotOnAt;

    /// How many ticks the agent has made no progress. Below zero: for so many more ticks it squeezes past whatever holds it up.
    [NotInPrototype] public int HeldUp;
    private readonly int _gap;

    /// Sends the agent to the point of the mesh that is nearest to `point` and that it can reach.
    public void SetTarget(Frame frame, EntityHandle entity, FixedVector3 point, AssetGuid mesh)
    {
        if (frame.FindAsset<NavMesh>(mesh) is not { TriangleCount: > 0 } ground || !frame.Has<Transform3D>(entity)) return;

        if (Mesh != mesh)
        {
            Mesh = mesh;
            CornersLeft = 0;
        }

        Triangle = ground.FindNearest(GroundPoint.Of(frame.Ref<Transform3D>(entity).Position), Triangle, out var place);
        ground.FindNearest(GroundPoint.Of(point), new Ground(NavMesh.AllRegions, ground.IslandOf(Triangle)), out var goal);
        var target = goal.ToVector();
        if (HasGoal && FixedVector3.Distance(target, Target) <= SameTarget) return;

        Target = target;
        HasGoal = NeedsWay = true;
        HasNoRoom = false;

        // Until the new way is known the agent goes on to the next point of the old one.
        if (CornersLeft != 0) return;
        CornersLeft = 1;
        SteeringPoint = place.ToVector();
    }

    /// The agent stands at once and has no goal any more.
    public void Stop(Frame frame, EntityHandle entity)
    {
        HasGoal = NeedsWay = HasNoRoom = false;
        CornersLeft = 0;
        if (frame.Has<Transform3D>(entity)) Target = frame.Ref<Transform3D>(entity).Position;
        if (frame.Has<NavMeshSteeringAgent>(entity)) frame.Ref<NavMeshSteeringAgent>(entity).Velocity = default;
    }
}

/// The next bends of a way, by their numbers in the mesh.
[InlineArray(Length)]
public struct PathBends
{
    public const int Length = 8;
    private ushort _bend;
}
