/*
 * Works out what one touch does to the entity that was hit. Touch calls OnHitAction, which first
 * turns away targets without health or spared ones, then lets a shield stop the projectile, and
 * only then sends damage and the side effects. The order matters: whether the target died is read
 * after the damage signal, and later steps depend on it. A shield may end the projectile here, so
 * Touch asks afterwards whether it still exists.
 */
namespace Draskel.Simulation;

public sealed partial class ProjectileConfig
{
    /// <summary>Applies all effects of a hit to the target: damage, fire, slowing and others. A shield may end the projectile.</summary>
    public void OnHitAction(Frame frame, EntityHandle entity, ref Projectile projectile, EntityHandle other)
    {
        // Walls have no Health and leave here, so they trigger no damage and no OnHit spawn. Touch
        // stops the projectile at them itself.
        if (!frame.Has<Health>(other) || IsSpared(frame, projectile.Emitter, other)) return;

        var position = frame.Ref<Transform3D>(entity).Position;
        var way = frame.TryGet(other, out Transform3D place) ? place.Position - position : default;
        // Travel sets no velocity for DestinationBased projectiles. With a zero velocity, the flat
        // direction from the projectile to the target stands in for it.
        if (Shield.Blocks(frame, other, projectile.Velocity == default ? way.XOZ : projectile.Velocity.XOZ))
        {
            projectile.Stop(frame, entity, other);
            return;
        }

        // The signal is sent with IgnoreDamageOnHit too, then with a value of 0.
        frame.Signals.OnDamage(new DamageInfo
        {
            Source = projectile.Emitter, Target = other, Value = projectile.IgnoreDamageOnHit ? 0 : projectile.Damage,
            Element = projectile.Element, ElementColor = projectile.ElementColor, Heaviness = projectile.Heaviness,
            IsSecondary = projectile.IsSecondary,
            IsCritical = HitEffects.IsCritical(frame, projectile.CriticalHitChances),
            CriticalHitDamageMultiplier = projectile.CriticalHitDamageMultiplier, Position = position,
        });

        // A target without health counts as dead: its death may already have removed it.
        var isDead = !frame.Has<Health>(other) || frame.Ref<Health>(other).CurrentValue == 0;

        // A barrel doesn't burn: it explodes.
        if (!frame.Has<ExplosiveBarrel>(other))
        {
            if (isDead && Spawns(SubEntityMoments.OnKill)) SpawnArea(frame, entity, projectile);
            HurtOverTime(frame, projectile, other);
        }

        // The cause comes from the projectile's entity, not from its shooter. Negative percentages
        // slow the target.
        var cause = projectile.SpeedModifierPercentageValue == 0 ? default : QString64.Of(entity);
        HitEffects.ChangePace(
            frame, projectile.Emitter, other, cause, projectile.SpeedModifierPercentageValue, projectile.SpeedModifierDuration);
        Stun(frame, projectile, other);
        HitEffects.KnockBack(frame, entity, other, projectile.Velocity, projectile.KnockBackForce);
        if (!isDead) HitEffects.KnockDown(frame, entity, other, way, projectile.KnockDownForce, projectile.KnockDownUpwardFactor);
        // This comes on top of an OnKill spawn: with OnHit and OnKill both set (1 + 32 = 33), a
        // killing hit spawns SubEntityPrefab twice, except on a barrel.
        if (Spawns(SubEntityMoments.OnHit)) SpawnOnHit(frame, entity, projectile);
    }

    /// <summary>Whether the projectile does nothing to the target. A turret without a team hurts only characters of players and bots.</summary>
    private static bool IsSpared(Frame frame, EntityHandle emitter, EntityHandle other) =>
        frame.Spares(emitter, other)
        || (frame.Has<AutomaticTurret>(emitter) && !frame.TryGetSide(emitter, out _) && !frame.TryGetPlayerTeam(other, out _));

    private static void HurtOverTime(Frame frame, in Projectile projectile, EntityHandle other)
    {
        if (!projectile.ApplyDamageOverTime) return;
        frame.Signals.OnDamageOverTime(new DamageOverTimeInfo
        {
            Element = projectile.DamageOverTimeElement, StartFrame = frame.Clock, ValuePerSecond = projectile.DamageOverTimeValuePerSecond,
            Source = projectile.Emitter, Target = other, Duration = projectile.DamageOverTimeDuration,
            LifeStealPercentage = projectile.DamageOverTimeLifeStealPercentage,
        });
    }

    private static void Stun(Frame frame, in Projectile projectile, EntityHandle other)
    {
        // A duration of zero or less means that the projectile doesn't stun, so no signal goes
        // out.
        if (projectile.StunDuration <= 0) return;
        frame.Signals.OnStunned(new StunInfo
        {
            Element = projectile.DamageOverTimeElement, Source = projectile.Emitter, Target = other, Duration = projectile.StunDuration,
        });
    }
}
