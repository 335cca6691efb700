namespace Draskel.Simulation;

/// An attack in three phases. Its state counts their seconds, ends with them, and makes ready for the next one.
[Needs(typeof(ResetAttackTimer), typeof(UpdateAttackTimer), typeof(IsCurrentAttackOver), typeof(ResetAttackCooldown))]
public abstract class TimedAttack : LeafAction
{
    [SameInState, Allowed(0, 30)] public Param<Fixed> AnticipationDuration, Duration, RemissionDuration;

    /// A resting attacker turns after its target, slowly.
    protected static void TurnWhileResting(Frame frame, EntityHandle attacker)
    {
        if (frame.TryGetTarget(attacker, out var own, out var target))
            frame.Ref<Transform3D>(attacker).TurnToward((target - own).XOZ, 60 * frame.DeltaTime);
    }
}
