namespace Draskel.Simulation;

/// <summary>An attack in three phases: announcement, attack, rest. Its state also needs the types in <c>Needs</c>: they count the seconds of the phases, end
/// the state after the last one, and prepare the next attack.</summary>
[Needs(typeof(ResetAttackTimer), typeof(UpdateAttackTimer), typeof(IsCurrentAttackOver), typeof(ResetAttackCooldown))]
public abstract class TimedAttack : LeafAction
{
    [SameInState, Allowed(0, 30)] public Param<Fixed> AnticipationDuration, Duration, RemissionDuration;

    /// <summary>Turns a resting attacker slowly toward its target.</summary>
    protected static void TurnWhileResting(Frame frame, EntityHandle attacker)
    {
        if (frame.TryGetTarget(attacker, out var own, out var target))
            frame.Ref<Transform3D>(attacker).TurnToward((target - own).XOZ, 60 * frame.DeltaTime);
    }
}
