/*
 * Moves each area along by two timers: LifeTime decides the spawn event, the spawn damage and the
 * end, ElapsedTimeSinceLastDamageTick the repeated damage. Whom and how to hurt is left to the
 * area's DamageAreaConfig, for ticks and trigger contacts alike. Both timers grow at the end of
 * Update, so LifeTime is 0 in the first one.
 */
namespace Draskel.Simulation;

/// <summary>Runs explosions, fires and clouds from their first damage to their end.</summary>
public sealed class DamageAreaSystem : EntitySystem<DamageArea, Transform3D>, IAdded<DamageArea>, ISignalOnTriggerEnter3D, ISignalOnClaimed
{
    public void OnAdded(Frame frame, EntityHandle entity, ref DamageArea area) =>
        DamageAreaConfig.Of(frame, area).Init(frame, entity, ref area);

    public void OnClaimed(Frame frame, EntityHandle thing, EntityHandle owner)
    {
        if (frame.Has<DamageArea>(thing)) frame.Ref<DamageArea>(thing).Emitter = owner;
    }

    public void OnTriggerEnter3D(Frame frame, TriggerContact contact)
    {
        if (contact.Other.IsNone || !frame.Has<DamageArea>(contact.Entity)) return;
        ref var area = ref frame.Ref<DamageArea>(contact.Entity);
        if (area.ApplyDamageOnTriggerEnter) DamageAreaConfig.Of(frame, area).Enter(frame, contact.Entity, ref area, contact.Other);
    }

    public override void Update(Frame frame, EntityHandle entity, ref DamageArea area, ref Transform3D transform)
    {
        // Without a collider the area neither ticks nor ages.
        if (!frame.Has<PhysicsCollider3D>(entity)) return;

        var config = DamageAreaConfig.Of(frame, area);
        if (area.LifeTime == 0)
        {
            frame.Events.DamageAreaSpawned(entity, area.Emitter);
            if (area.OnSpawnDamage >= 1) config.DamageTick(frame, entity, ref area, area.OnSpawnDamage);
        }

        // With a delay of 1 and a DeltaTime of 0.25, the sixth update ticks, at 1.25, and then
        // every fifth. As this precedes the end check, a tick due in the last update still hurts.
        if (area.ElapsedTimeSinceLastDamageTick > area.DelayBetweenDamageTicks)
        {
            config.DamageTick(frame, entity, ref area, area.Damage);
            area.ElapsedTimeSinceLastDamageTick = 0;
        }

        if (area.Duration != -1 && area.LifeTime >= area.Duration)
        {
            area.End(frame, entity);
            return;
        }

        if (area.RadiusVariationOverTime != 0)
        {
            // Ticks measure a sphere by area.Radius and trigger contacts go by the collider, so
            // both must change together.
            area.Radius += area.RadiusVariationOverTime * frame.DeltaTime;
            frame.Ref<PhysicsCollider3D>(entity).Shape.Radius = area.Radius;
        }

        area.LifeTime += frame.DeltaTime;
        area.ElapsedTimeSinceLastDamageTick += frame.DeltaTime;
    }
}
