namespace Draskel.Simulation;

public sealed partial class HealthSystem : ISignalOnKilled
{
    private const int PushRadius = 5;

    public void OnKilled(Frame frame, EntityHandle character, EntityHandle killer)
    {
        if (frame.Has<PhysicsCollider3D>(character) && frame.Has<Health>(character) && !frame.Ref<Health>(character).KeepColliderOnDeath)
            frame.Ref<PhysicsCollider3D>(character).Enabled = false;

        EndEffects(frame, character);
        if (frame.Has<Health>(character)) PushOthersAway(frame, character, frame.Ref<Health>(character).OnDeathKnockBackForce);
    }

    /// <summary>Kills the victim at once, whatever its health.</summary>
    internal static void Kill(Frame frame, EntityHandle victim, EntityHandle killer)
    {
        frame.Ref<Health>(victim).Die();
        frame.Events.Killed(victim, killer, Revival.IsAtHand(frame, victim));
        frame.Signals.OnKilled(victim, killer);
    }

    /// <summary>Lets a target without health die, or go down if a mate can still help it up.</summary>
    private static void Fall(Frame frame, in DamageInfo hit, ref Health health)
    {
        var target = hit.Target;
        if (!frame.Has<LastStand>(target) || frame.Ref<LastStand>(target).CurrentCharges < 1 || !HasLivingMate(frame, target))
        {
            if (frame.Has<PlayerCharacter>(target)) frame.Events.KilledPlayer(target, hit.Source);
            Kill(frame, target, hit.Source);
            return;
        }

        ref var stand = ref frame.Ref<LastStand>(target);
        var isProtected = frame.Clock - health.LastDamageTakenFrame <= stand.InvulnerabilityFramesOnGettingDown && !hit.IsDirectDamage;
        if (stand.IsActive && !isProtected)
        {
            health.Die();
            frame.Events.Killed(target, hit.Source, Revival.IsAtHand(frame, target));
            frame.Events.KilledPlayer(target, hit.Source);
            frame.Signals.OnKilled(target, hit.Source);
        }
        else if (!stand.IsActive || stand.IsGettingUp)
        {
            // A character that stood goes down. So does one that was getting up, since it can't stand without health: it only didn't die because it was still
            // protected after an earlier hit.
            GoDown(frame, target, ref stand);
        }
    }

    private static void GoDown(Frame frame, EntityHandle character, ref LastStand stand)
    {
        stand.Activate(frame, character);
        frame.Events.LastStandStarted(character);
        frame.Signals.OnLastStandStarted(character);
        if (frame.Has<HealingOverTime>(character))
        {
            ref var healing = ref frame.Ref<HealingOverTime>(character);
            healing.IsPlaying = false;
            frame.Events.HealingOverTimeEnded(healing, character);
        }

        // Fire and poison end when the character goes down. An electric shock goes on.
        if (!frame.Has<DamageOverTime>(character)) return;
        ref var effects = ref frame.Ref<DamageOverTime>(character);
        effects.FireDot = default;
        frame.Events.DamageOverTimeEnded(Element.Fire, character);
        EndPoison(frame, character, ref effects);
    }

    /// <summary>Whether a mate of the character stands or is getting up.</summary>
    private static bool HasLivingMate(Frame frame, EntityHandle character)
    {
        if (!frame.Has<PlayerCharacter>(character) || !frame.TryGetPlayerTeam(character, out var team)) return false;
        foreach (var other in frame.Each<PlayerCharacter, PlayerLink>())
        {
            if (other == character || frame.Ref<PlayerLink>(other).TeamId != team || frame.IsAboard(other)) continue;
            if (!frame.Has<Health>(other) || frame.Ref<Health>(other).CurrentValue >= 1) return true;
        }

        return false;
    }

    /// <summary>Pushes everybody around a character away, except its mates. Only a character that can aim pushes others.</summary>
    private static void PushOthersAway(Frame frame, EntityHandle character, Fixed force)
    {
        if (force <= 0 || !frame.Has<TargetProvider>(character) || !frame.TryGet(character, out Transform3D transform)) return;
        var isPlayer = frame.TryGetPlayerTeam(character, out var team);
        foreach (ref readonly var hit in frame.Physics.OverlapSphere(transform.Position, PushRadius, LayerMask.All, QueryOptions.All))
        {
            var other = hit.Entity;
            if (other == character || !frame.Has<KnockBack>(other) || !frame.Has<Transform3D>(other)) continue;
            if (isPlayer && frame.TryGetPlayerTeam(other, out var otherTeam) && otherTeam == team) continue;

            var away = (frame.Ref<Transform3D>(other).Position - transform.Position).Normalized;
            frame.Signals.OnKnockedBack(new KnockBackInfo { Source = character, Target = other, Direction = away * force });
        }
    }
}
