namespace Draskel.Simulation;

/// <summary>Whether the agent has a target. A target that lies on the ground or is dead counts, too.</summary>
public sealed class HasTarget : Condition
{
    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context) => !frame.TargetOf(entity).IsNone;
}

public sealed class IsTargetAlive : Condition
{
    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context) => IsAlive(frame, frame.TargetOf(entity));

    internal static bool IsAlive(Frame frame, EntityHandle entity) =>
        frame.TryGet(entity, out Health health) && health.CurrentValue > 0 && !health.IsDead;
}

public sealed class IsTargetActive : Condition
{
    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context) => IsActive(frame, frame.TargetOf(entity));

    internal static bool IsActive(Frame frame, EntityHandle target) =>
        frame.Has<Target>(target) && frame.Ref<Target>(target).IsActive && frame.Ref<Target>(target).IsVisible(frame);
}

/// <summary>There is a target to fight. Enemies don't open doors, so a target behind one doesn't count for them.</summary>
public sealed class IsTargetActiveAndAlive : Condition
{
    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context) =>
        frame.TargetOf(entity) is { IsNone: false } target
        && IsTargetActive.IsActive(frame, target) && IsTargetAlive.IsAlive(frame, target)
        && (!frame.Has<Enemy>(entity) || frame.AreOnSameGround(entity, target));
}

/// <summary>Whether a player controls the target. State machines ask this, since enemies may attack a player only from within his screen. For other targets
/// there is no such limit.</summary>
public sealed class IsTargetPlayed : Condition
{
    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context) =>
        frame.TryGetPlayer(frame.TargetOf(entity), out _);
}

public sealed class IsFacingTarget : Condition
{
    /// <summary>Degrees.</summary>
    [Allowed(0, 180)] public Param<Fixed> AngleThreshold;

    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context) =>
        frame.TryGetTarget(entity, out var own, out var target)
        && FixedVector3.Angle(frame.Ref<Transform3D>(entity).Forward, target - own) <= AngleThreshold.Resolve(context);
}

public sealed class HasVisionOnTarget : Condition
{
    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context) => frame.SeesTarget(entity);
}
