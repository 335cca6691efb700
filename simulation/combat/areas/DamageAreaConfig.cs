/*
 * Turns an area's stored values into hits, slows, stuns and pushes. DamageAreaSystem gets the
 * config through Of and calls Init when an area is added, DamageTick when damage is due and Enter
 * on a trigger contact; DamageArea.End may call DamageTick a last time. DamageTick and Enter first
 * rule out targets, then pass the rest to Hurt and Unbalance, with SlowDown in between for ticks.
 * Timers, radius and emitter stay in the DamageArea handed in by reference, since one config can
 * serve many areas.
 */
namespace Draskel.Simulation;

/// <summary>How damage areas hurt. Their radius, damage and other values are in <c>DamageArea</c>.</summary>
[AssetFolder("areas/damage")]
public class DamageAreaConfig : Asset
{
    /// <summary>
    /// Shared by the areas whose Config finds nothing, so it must not remember anything about a
    /// single area.
    /// </summary>
    private static readonly DamageAreaConfig Usual = new();

    /// <summary>The area's configuration, or the usual one if it names none.</summary>
    public static DamageAreaConfig Of(Frame frame, in DamageArea area) => area.Config.Find(frame) ?? Usual;

    public virtual void Init(Frame frame, EntityHandle entity, ref DamageArea area)
    {
        // The system ticks only when the elapsed time exceeds the delay. With a delay of 0.5 the
        // timer starts at 0.5: the first update doesn't tick yet, the second does.
        if (area.Prewarm) area.ElapsedTimeSinceLastDamageTick = area.DelayBetweenDamageTicks;
    }

    /// <summary>Hurts everybody inside with the same damage, except the emitter and its team.</summary>
    public virtual void DamageTick(Frame frame, EntityHandle entity, ref DamageArea area, int damage)
    {
        if (!frame.TryGet(entity, out Transform3D transform)) return;
        var reach = new AreaReach(area.Radius, area.Extents, area.Angle, area.EmissionPointRadius);
        foreach (ref readonly var hit in reach.Find(frame, transform, area.TargetsLayerMask))
        {
            var target = hit.Entity;
            if (hit.IsStatic || target == entity || target == area.Emitter) continue;
            // The overlap knows nothing of the cone. Angle counts from the forward direction: with
            // 60, a target 59 degrees off is hit, and one at 60 only within EmissionPointRadius.
            // Testing this before the shield keeps shields outside the cone from stopping the
            // blast.
            if (!reach.Includes(frame, transform, target)) continue;

            // A shield stops the blast, and so protects everybody farther away, too.
            if (area.RequiresLineOfSight && Shield.BlocksFrom(frame, target, transform.Position)) return;
            // Comes after the shield test, so that test also sees entities that have no Health or
            // are spared.
            if (!frame.Has<Health>(target) || frame.Spares(area.Emitter, target)) continue;

            Hurt(frame, entity, ref area, target, damage, transform.Position);
            SlowDown(frame, entity, area, target);
            Unbalance(frame, entity, area, target, transform.Position);
        }
    }

    /// <summary>Hurts an entity that walks into the area. Unlike <c>DamageTick</c>, this doesn't slow the entity down.</summary>
    public virtual void Enter(Frame frame, EntityHandle entity, ref DamageArea area, EntityHandle other)
    {
        if (!frame.TryGet(entity, out Transform3D transform) || other == area.Emitter) return;
        if (!frame.TryGet(other, out PhysicsCollider3D body) || !area.TargetsLayerMask.Contains(body.Layer)) return;
        if (frame.Spares(area.Emitter, other)) return;
        if (area.RequiresLineOfSight && Shield.BlocksFrom(frame, other, transform.Position)) return;

        // Here the damage info gets a default position, while a tick passes the area's centre.
        Hurt(frame, entity, ref area, other, area.Damage, default);
        Unbalance(frame, entity, area, other, transform.Position);
    }

    /// <summary>
    /// Whether the hit is critical is decided for each target separately, not once per tick.
    /// </summary>
    private static void Hurt(Frame frame, EntityHandle entity, ref DamageArea area, EntityHandle target, int damage, FixedVector3 position)
    {
        frame.Signals.OnDamage(new DamageInfo
        {
            Source = area.Emitter, Target = target, Value = damage, Element = area.Element, ElementColor = area.ElementColor,
            Heaviness = area.Heaviness,
            IsCritical = HitEffects.IsCritical(frame, area.CriticalHitChances),
            CriticalHitDamageMultiplier = area.CriticalHitDamageMultiplier, Position = position,
        });
        frame.Events.DamageAreaHit(entity, target);

        // A barrel doesn't burn: it explodes.
        if (!area.ApplyDamageOverTime || frame.Has<ExplosiveBarrel>(target)) return;
        // Sent with every hit, so a target that stays inside gets it again at each tick, with the
        // current clock as its start.
        frame.Signals.OnDamageOverTime(new DamageOverTimeInfo
        {
            Element = area.DamageOverTimeElement, ElementColor = area.ElementColor, StartFrame = frame.Clock,
            ValuePerSecond = area.DamageOverTimeValuePerSecond, Source = area.Emitter, Target = target,
            Duration = area.DamageOverTimeDuration,
        });
    }

    private static void SlowDown(Frame frame, EntityHandle entity, in DamageArea area, EntityHandle target)
    {
        // The cause names the area's entity, not its emitter. A percentage of 0 goes with the
        // default cause.
        var cause = area.SpeedModifierPercentageValue == 0 ? default : QString64.Of(entity);
        HitEffects.ChangePace(frame, area.Emitter, target, cause, area.SpeedModifierPercentageValue, area.SpeedModifierDuration);
    }

    private static void Unbalance(Frame frame, EntityHandle entity, in DamageArea area, EntityHandle target, FixedVector3 centre)
    {
        if (area.StunDuration > 0)
        {
            // Only the basic duration decides whether there is a stun: with 2 and a modifier of
            // -0.5 a player is stunned for 1.5, but with 0 nobody is, whatever the modifier.
            frame.Signals.OnStunned(new StunInfo
            {
                Element = area.Element, ShallFlash = area.StunShallFlash, Source = area.Emitter, Target = target,
                Duration = area.StunDuration + (frame.Has<PlayerCharacter>(target) ? area.StunDurationModifierForPlayers : 0),
            });
        }

        if (!frame.Has<Transform3D>(target)) return;
        // Points from the centre to the target and keeps its length: a target at (3,0,0) and a
        // centre at (1,0,0) give (2,0,0).
        var away = frame.Ref<Transform3D>(target).Position - centre;
        HitEffects.KnockBack(frame, entity, target, away, area.KnockBackForce);
        HitEffects.KnockDown(frame, entity, target, away, area.KnockDownForce, area.KnockDownUpwardFactor);
    }
}
