namespace Draskel.Simulation;

/// <summary>An attack in three phases. Its state counts their seconds, ends with them, and makes ready for the next one.</summary>
[Needs(typeof(ResetAttackTimer), typeof(UpdateAttackTimer), typeof(IsCurrentAttackOver), typeof(ResetAttackCooldown))]
public abstract class TimedAttack : LeafAction
{
    [SameInState, Allowed(0, 30)] public Param<Fixed> AnticipationDuration, Duration, RemissionDuration;

    /// <summary>A resting attacker turns after its target, slowly.</summary>
    protected static void TurnWhileResting(Frame frame, EntityHandle attacker)
    {
        if (frame.TryGetTarget(attacker, out var own, out var target))
            frame.Ref<Transform3D>(attacker).TurnToward((target - own).XOZ, 60 * frame.DeltaTime);
    }
}
