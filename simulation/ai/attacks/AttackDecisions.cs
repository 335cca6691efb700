/*
 * Answers questions about an agent's attack from fields that the attack actions and timers write;
 * nothing here changes them. The three phase tests read an enemy's flags, so they are false for a
 * dog. The tests for the end of an attack and for the cooldown go through `AttackPhases`, which
 * serves enemies and dogs alike.
 */
namespace Draskel.Simulation;

/// <summary>
/// Flags stay set as the attack moves on, so a phase is recognised by its own flag together with
/// the absence of the next one.
/// </summary>
public sealed class IsInAttackAnticipationPhase : Condition
{
    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context) =>
        frame.TryGet(entity, out Enemy enemy) && enemy.CurrentAttackAnticipationHasStarted && !enemy.CurrentAttackHasStarted;
}

public sealed class IsInAttackPhase : Condition
{
    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context) =>
        frame.TryGet(entity, out Enemy enemy) && enemy.CurrentAttackHasStarted && !enemy.CurrentAttackRemissionHasStarted;
}

public sealed class IsInAttackRemissionPhase : Condition
{
    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context) =>
        frame.TryGet(entity, out Enemy enemy) && enemy.CurrentAttackRemissionHasStarted;
}

/// <summary>All three phases have lasted as long as they should.</summary>
public sealed class IsCurrentAttackOver : Condition
{
    /// <summary>
    /// These must match the durations of `UpdateAttackTimer`, which stops counting a phase once its
    /// own limit is reached. With a longer limit here, the test could stay false.
    /// </summary>
    [SameInState, Allowed(0, 30)] public Param<Fixed> AnticipationDuration, Duration, RemissionDuration;

    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context) =>
        AttackPhases.TryGet(frame, entity, out var phases)
        && phases.Anticipation >= AnticipationDuration.Resolve(context)
        && phases.Attack >= Duration.Resolve(context)
        && phases.Remission >= RemissionDuration.Resolve(context);
}

/// <summary>
/// `UpdateAttackCooldown` adds up the seconds and `ResetAttackCooldown` sets them to 0. Reaching
/// the duration exactly is enough.
/// </summary>
public sealed class IsAttackCooldownUp : Condition
{
    [Allowed(0, 1000)] public Param<Fixed> AttackCooldownDuration;

    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context) =>
        AttackPhases.TryGet(frame, entity, out var phases) && phases.SinceLastAttack >= AttackCooldownDuration.Resolve(context);
}

/// <summary>The enemy hasn't chosen any attack yet.</summary>
public sealed class IsFirstAttack : Condition
{
    /// <summary>
    /// `PickRandomAttackIndex` adds its choice in the same run in which it clears a finished round,
    /// so a new round doesn't count as a first attack.
    /// </summary>
    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context) =>
        frame.Has<Enemy>(entity) && frame.Heap.List(frame.Ref<Enemy>(entity).DoneAttacksIndices).Count == 0;
}

public sealed class CurrentAttackIndexEquals : Condition
{
    [WithoutConfig, Allowed(0, 1000)] public Param<int> IntToTest;

    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context) =>
        frame.Has<Enemy>(entity) && frame.Ref<Enemy>(entity).CurrentAttackIndex == IntToTest.Resolve(null);
}
