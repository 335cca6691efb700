namespace Draskel.Simulation;

public sealed class StartTryingToAcquireTarget : LeafAction
{
    public override void Run(Frame frame, EntityHandle entity, ref AgentContext context)
    {
        if (frame.Has<TargetProvider>(entity)) frame.Ref<TargetProvider>(entity).IsActive = true;
    }
}

public sealed class StopTryingToAcquireTarget : LeafAction
{
    public override void Run(Frame frame, EntityHandle entity, ref AgentContext context)
    {
        if (frame.Has<TargetProvider>(entity)) frame.Ref<TargetProvider>(entity).IsActive = false;
    }
}

public sealed class ClearTarget : LeafAction
{
    public override void Run(Frame frame, EntityHandle entity, ref AgentContext context)
    {
        if (!frame.Has<TargetProvider>(entity)) return;
        frame.Ref<TargetProvider>(entity).TargetEntity = EntityHandle.None;
        frame.Events.TargetChanged(entity, EntityHandle.None);
    }
}

/// <summary>Turns toward the target. The aim may sway from side to side, for different bots at different moments.</summary>
public sealed class RotateTowardsTarget : LeafAction
{
    private static readonly Fixed AtOnce = -1;

    /// <summary><c>RotationSpeed</c>: degrees a second. -1: at once. <c>RandomnessAmplitude</c>: how far beside the target the aim goes.</summary>
    [Allowed(-1, 10000)] public Param<Fixed> RotationSpeed;
    [Allowed(0, 100)] public Param<Fixed> Randomness, RandomnessVariationSpeed, RandomnessAmplitude;

    public override void Run(Frame frame, EntityHandle entity, ref AgentContext context)
    {
        if (frame.TryGetWeapon(entity, out var weapon) && weapon.LockRotationOnUse && frame.WeaponOf(entity).AnticipationTimer > 0) return;
        if (!frame.TryGetTarget(entity, out var own, out var target)) return;

        var side = FixedVector3.Cross((target - own).Normalized, FixedVector3.Up).Normalized;
        var sway = FixedMath.Sin(RandomnessVariationSpeed.Resolve(context) * frame.Clock) * RandomnessAmplitude.Resolve(context)
            * FixedMath.Sin(Randomness.Resolve(context) * (frame.Clock + NumberOf(frame, entity)));
        var aim = target + (side * sway) - own;
        var speed = RotationSpeed.Resolve(context);
        ref var transform = ref frame.Ref<Transform3D>(entity);
        if (speed == AtOnce) transform.Face(aim);
        else transform.TurnToward(aim, speed * frame.DeltaTime);
    }

    /// <summary>The last digit of a bot's user id. It lets the aims of different bots sway at different moments. 0 for all other agents.</summary>
    private static int NumberOf(Frame frame, EntityHandle entity) =>
        frame.Has<PlayerLink>(entity) && frame.Ref<PlayerLink>(entity).UserId.Text is [.., >= '0' and <= '9' and var figure]
            ? figure - '0'
            : 0;
}

public sealed class RotateTowardMoveDirection : LeafAction
{
    /// <summary>Degrees a second.</summary>
    [Allowed(0, 10000)] public Param<Fixed> RotationSpeed;

    public override void Run(Frame frame, EntityHandle entity, ref AgentContext context)
    {
        if (frame.Has<Transform3D>(entity) && frame.TryGet(entity, out NavMeshSteeringAgent agent))
            frame.Ref<Transform3D>(entity).TurnToward(agent.Velocity.XOY, RotationSpeed.Resolve(context) * frame.DeltaTime);
    }
}
