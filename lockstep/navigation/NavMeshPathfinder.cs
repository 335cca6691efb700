using System.Runtime.CompilerServices;

namespace Draskel.Lockstep;

/// <summary>Where an agent goes, and the way there.</summary>
[Component(FrameworkIndex = 6)]
public partial struct NavMeshPathfinder
{
    /// <summary>If a new target is this near to the old one, it is ignored: many agents set theirs in every tick.</summary>
    private static readonly Fixed SameTarget = Fixed.Ratio(5, 100);

    [Names(typeof(NavAgentConfig))] public AssetGuid Config;
    [NotInPrototype] public AssetGuid Mesh;

    /// <summary>Where the agent walks to: a point that it could reach when the target was set. If it has no goal, this is where it stands.</summary>
    [NotInPrototype] public FixedVector3 Target;

    /// <summary>The next point of the way.</summary>
    [NotInPrototype] public FixedVector3 SteeringPoint;

    /// <summary>How many points are left on the way, the target included. 0 from the arrival on.</summary>
    [NotInPrototype] public int CornersLeft;

    /// <summary>The points of the way after <c>SteeringPoint</c>, by their numbers in <c>NavMesh.Bends</c>. If the way has more points than fit, it is searched
    /// again when these have been used.</summary>
    [NotInPrototype] public PathBends Bends;
    [NotInPrototype] public int BendsUsed;

    [NotInPrototype] public Bool32 HasGoal;

    /// <summary>The way to the target isn't known yet.</summary>
    [NotInPrototype] public Bool32 NeedsWay;

    /// <summary>The triangle of the mesh in which the agent was last. It saves a search.</summary>
    [NotInPrototype] public int Triangle;

    /// <summary>True: other bodies already surround the target, and the agent waits beside them.</summary>
    [NotInPrototype] public Bool32 HasNoRoom;

    /// <summary>Where the agent last made progress.</summary>
    [NotInPrototype] public FixedVector2 GotOnAt;

    /// <summary>For how many ticks the agent has made no progress. Below zero: for how many more ticks it ignores obstacles, to get free.</summary>
    [NotInPrototype] public int HeldUp;
    private readonly int _gap;

    /// <summary>Sends the agent to the point of the mesh that is nearest to <c>point</c> and that it can reach.</summary>
    public void SetTarget(Frame frame, EntityHandle entity, FixedVector3 point, AssetGuid mesh)
    {
        if (frame.FindAsset<NavMesh>(mesh) is not { TriangleCount: > 0 } ground || !frame.Has<Transform3D>(entity)) return;

        if (Mesh != mesh)
        {
            Mesh = mesh;
            CornersLeft = 0;
        }

        Triangle = ground.FindNearest(GroundPoint.Of(frame.Ref<Transform3D>(entity).Position), Triangle, out var place);
        ground.FindNearest(GroundPoint.Of(point), new WalkableArea(NavMesh.AllRegions, ground.IslandOf(Triangle)), out var goal);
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

    /// <summary>Stops the agent at once, and takes its goal away.</summary>
    public void Stop(Frame frame, EntityHandle entity)
    {
        HasGoal = NeedsWay = HasNoRoom = false;
        CornersLeft = 0;
        if (frame.Has<Transform3D>(entity)) Target = frame.Ref<Transform3D>(entity).Position;
        if (frame.Has<NavMeshSteeringAgent>(entity)) frame.Ref<NavMeshSteeringAgent>(entity).Velocity = default;
    }
}

/// <summary>The next bends of a way, by their numbers in the mesh.</summary>
[InlineArray(Length)]
public struct PathBends
{
    public const int Length = 8;
    private ushort _bend;
}
