/*
 * Tells what state an agent is in and whether the game runs. The tests that read a component check
 * first that the entity has it and answer false if not, so an entity without Health, for example,
 * doesn't count as low on health. IsDown and IsDead leave the question to the frame.
 */
namespace Draskel.Simulation;

public sealed class IsDown : Condition
{
    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context) => frame.IsDown(entity);
}

public sealed class IsDead : Condition
{
    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context) => frame.IsDead(entity);
}

public sealed class IsKnockedDown : Condition
{
    /// <summary>
    /// Having the component isn't enough: it may be there with IsActive false.
    /// </summary>
    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context) =>
        frame.Has<KnockDown>(entity) && frame.Ref<KnockDown>(entity).IsActive;
}

public sealed class IsStunned : Condition
{
    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context) =>
        frame.Has<Stun>(entity) && frame.Ref<Stun>(entity).IsActive;
}

public sealed class IsHealthValueUnderThreshold : Condition
{
    /// <summary>A fraction of the full health. Exactly that much counts, too.</summary>
    [Allowed(0, 1)] public Param<Fixed> HealthThreshold;

    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context)
    {
        if (!frame.Has<Health>(entity)) return false;
        ref var health = ref frame.Ref<Health>(entity);
        // With a threshold of 0.25 and a full health of 200, 50 gives true and 51 gives false.
        return health.CurrentValue <= HealthThreshold.Resolve(context) * health.GetMaxHealth(frame, entity);
    }
}

public sealed class IsBeingHealedOverTime : Condition
{
    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context) =>
        frame.Has<HealingOverTime>(entity) && frame.Ref<HealingOverTime>(entity).IsPlaying;
}

public sealed class IsGameRunning : Condition
{
    /// <summary>
    /// The same for every agent, as it reads the frame's global state.
    /// </summary>
    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context) => frame.Global.Playing;
}

/// <summary>The enemy has a route to patrol.</summary>
public sealed class CanPatrol : Condition
{
    /// <summary>
    /// One waypoint is enough. An entity without Enemy gets false.
    /// </summary>
    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context) =>
        frame.Has<Enemy>(entity) && frame.Heap.List(frame.Ref<Enemy>(entity).Waypoints).Count > 0;
}
