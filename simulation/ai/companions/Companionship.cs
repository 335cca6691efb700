namespace Draskel.Simulation;

/// <summary>Walks to a point beside the companion's owner. The point turns with the owner.</summary>
public sealed class MoveTowardOwner : LeafAction
{
    /// <summary>Where the point lies, seen from the owner: to the right, up and ahead.</summary>
    [Allowed(-20, 20)] public Param<FixedVector3> Offset;

    public override void Run(Frame frame, EntityHandle entity, ref AgentContext context)
    {
        if (!Companions.TryGetOwner(frame, entity, out var own, out var owner)) return;
        ref var clock = ref AgentNavigation.ClockOf(frame, entity, AgentKinds.Drone | AgentKinds.Dog);
        if (clock >= AgentNavigation.LookAgain)
        {
            // A companion goes to a place one unit away from the point. For a dog, this place lies on its own way to the point. For a drone, it lies in the
            // direction that leads from the owner to the drone.
            var point = owner.Position + (owner.Rotation * Offset.Resolve(context));
            var way = (frame.Has<Drone>(entity) ? owner.Position : point) - own;
            frame.SendTo(entity, point - way.Normalized);
        }

        clock += frame.DeltaTime;
    }
}

/// <summary>Runs past the target to its far side, as seen from where the dog's last attack began.</summary>
public sealed class CircleAroundTarget : LeafAction
{
    public override void Run(Frame frame, EntityHandle entity, ref AgentContext context)
    {
        if (!frame.Has<Dog>(entity) || !frame.TryGetTarget(entity, out _, out var target)) return;
        var direction = (target - frame.Ref<Dog>(entity).CurrentAttackInitialPosition).Normalized;
        frame.SendTo(entity, target + (direction * frame.Ref<TargetProvider>(entity).Distance));
    }
}

public sealed class IsDistanceToOwnerGreaterThan : Condition
{
    [Allowed(0, 1000)] public Param<Fixed> DistanceThreshold;

    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context) =>
        Companions.TryGetOwner(frame, entity, out var own, out var owner)
        && FixedVector3.Distance(own, owner.Position) >= DistanceThreshold.Resolve(context);
}

public sealed class IsDistanceToOwnerLowerThan : Condition
{
    [Allowed(0, 1000)] public Param<Fixed> DistanceThreshold;

    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context) =>
        Companions.TryGetOwner(frame, entity, out var own, out var owner)
        && FixedVector3.Distance(own, owner.Position) < DistanceThreshold.Resolve(context);
}

internal static class Companions
{
    /// <summary>The places of a drone or dog and of its owner. False if either has none.</summary>
    public static bool TryGetOwner(Frame frame, EntityHandle entity, out FixedVector3 own, out Transform3D owner)
    {
        owner = default;
        own = frame.Has<Transform3D>(entity) ? frame.Ref<Transform3D>(entity).Position : default;
        var handle = frame.Has<Drone>(entity) ? frame.Ref<Drone>(entity).Owner
            : frame.Has<Dog>(entity) ? frame.Ref<Dog>(entity).Owner : EntityHandle.None;
        return frame.Has<Transform3D>(entity) && frame.TryGet(handle, out owner);
    }
}
