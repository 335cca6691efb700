/*
 * Moves an enemy or a dog along an arc from `Start` to `Landing`, then spawns a damage area there.
 * `Run` goes through the phases in order, tick by tick: it follows the target while aiming, flies
 * while the attack is under way, and turns while resting. Progress lives in the agent's fields
 * behind `AttackPhases`, and the seconds come from `UpdateAttackTimer`.
 */
namespace Draskel.Simulation;

/// <summary>Leaps onto the target and hurts everybody who stands there. Dogs aim ahead of a running target.</summary>
public sealed class JumpAttack : TimedAttack
{
    /// <summary><c>Randomness</c> is never read.</summary>
    [Allowed(0, 20)] public Param<Fixed> Randomness, UpwardFactor;
    [Names(typeof(EntityPrototype))] public Param<AssetGuid> DamageArea;

    public override void Run(Frame frame, EntityHandle entity, ref AgentContext context)
    {
        if (!frame.Has<Transform3D>(entity) || !AttackPhases.TryGet(frame, entity, out var phases)) return;

        // `TryGet` has let through only enemies and dogs, so whatever isn't an enemy is a dog.
        var isDog = !frame.Has<Enemy>(entity);
        var duration = Duration.Resolve(context);
        ref var transform = ref frame.Ref<Transform3D>(entity);
        // Both ends begin at the attacker's own place, so one that never finds a target jumps on
        // the spot.
        if (phases.Announce(frame, entity, AttackType.JumpAttack)) phases.Start = phases.Landing = transform.Position;

        // An attacker that loses its target leaps to where the target was last.
        if (phases.IsAiming && frame.TryGetTarget(entity, out _, out var target))
            phases.Landing = target + (isDog ? Lead(frame, frame.TargetOf(entity), duration) : default) - (transform.Forward / 2);
        if (phases.Begin(AnticipationDuration.Resolve(context))) frame.Events.EnemyStartedAttack(entity, AttackType.JumpAttack);
        // `Fly` has to come before `End`: in the last tick the jump is still under way, and this
        // call puts the attacker on `Landing`.
        if (phases.IsUnderWay) Fly(ref transform, phases, duration, UpwardFactor.Resolve(context));

        if (phases.End(duration))
        {
            var turn = isDog ? FixedQuaternion.LookRotation(transform.Forward) : FixedQuaternion.Identity;
            // `Landing` lies half a unit short of the aimed point, so the attacker doesn't land on
            // top of it. Adding the half back centres the area on that point.
            frame.SpawnFor(entity, DamageArea.Resolve(context), phases.Landing + (transform.Forward / 2), turn);
            if (isDog) frame.Events.EnemyStartedAttackRemission(entity, AttackType.JumpAttack);
        }

        if (phases.IsOver) TurnWhileResting(frame, entity);
    }

    /// <summary>
    /// How far the target gets during the flight at its present velocity: at 4 units a second and a
    /// flight of half a second, 2 units. A target without a steering agent gets no lead.
    /// </summary>
    private static FixedVector3 Lead(Frame frame, EntityHandle target, Fixed duration) =>
        frame.TryGet(target, out NavMeshSteeringAgent agent) ? agent.Velocity.XOY * duration : default;

    private static void Fly(ref Transform3D transform, in AttackPhases phases, Fixed duration, Fixed upwardFactor)
    {
        // The timer adds whole ticks and can overshoot `duration`, hence the clamp. The test for 0
        // avoids a division by zero.
        var t = duration == 0 ? 0 : Fixed.Clamp01(phases.Attack / duration);
        transform.Position = FixedVector3.Lerp(phases.Start, phases.Landing, t);
        // The added height is 0 at both ends and peaks at `upwardFactor` halfway. With a factor of
        // 3, it is 2.25 at a quarter of the way and 3 in the middle.
        transform.Position.Y += 4 * upwardFactor * t * (1 - t);
    }
}
