/*
 * Runs healing areas from their spawning to their end. OnAdded lets the config prepare the tick
 * timer, OnClaimed sets the emitter whose team the ticks heal, and Update calls HealingTick for
 * the spawn healing and the repeated healing. Contacts take a shorter way: they send the healing
 * signal without the config.
 */
namespace Draskel.Simulation;

public sealed class HealingAreaSystem : EntitySystem<HealingArea, Transform3D>,
    IAdded<HealingArea>, ISignalOnTriggerEnter3D, ISignalOnClaimed
{
    public void OnAdded(Frame frame, EntityHandle entity, ref HealingArea area) =>
        HealingAreaConfig.Of(frame, area).Init(frame, entity, ref area);

    public void OnClaimed(Frame frame, EntityHandle thing, EntityHandle owner)
    {
        if (frame.Has<HealingArea>(thing)) frame.Ref<HealingArea>(thing).Emitter = owner;
    }

    /// <summary>Heals everybody who walks into an area with <c>ApplyHealingOnTriggerEnter</c>, of whatever team.</summary>
    public void OnTriggerEnter3D(Frame frame, TriggerContact contact)
    {
        if (contact.Other.IsNone || !frame.Has<HealingArea>(contact.Entity)) return;
        ref var area = ref frame.Ref<HealingArea>(contact.Entity);
        if (!area.ApplyHealingOnTriggerEnter) return;

        // An override of HealingTick has no influence on this healing.
        frame.Signals.OnHeal(new HealingInfo { Value = area.HealingPerTick, Source = area.Emitter, Target = contact.Other });
        frame.Events.HealingAreaHit(contact.Entity, contact.Other);
    }

    public override void Update(Frame frame, EntityHandle entity, ref HealingArea area, ref Transform3D transform)
    {
        // Without a collider the area neither heals by ticks nor ages.
        if (!frame.Has<PhysicsCollider3D>(entity)) return;

        var config = HealingAreaConfig.Of(frame, area);
        if (area.LifeTime == 0)
        {
            frame.Events.HealingAreaSpawned(entity, area.Emitter);
            if (area.OnSpawnHealing >= 1) config.HealingTick(frame, entity, ref area, area.OnSpawnHealing);
        }

        // The delay must be exceeded, not just reached. With a delay of 0 the first update doesn't
        // tick, but each later one does.
        if (area.ElapsedTimeSinceLastHealingTick > area.DelayBetweenHealingTicks)
        {
            config.HealingTick(frame, entity, ref area, area.HealingPerTick);
            area.ElapsedTimeSinceLastHealingTick = 0;
        }

        // Checked after the tick, so healing due in the last update is still given. A Duration of
        // -1 never ends.
        if (area.Duration != -1 && area.LifeTime >= area.Duration)
        {
            frame.Destroy(entity);
            frame.Events.HealingAreaDestroyed(entity);
            // Keeps the timers below from being written to an area that was just destroyed.
            return;
        }

        area.LifeTime += frame.DeltaTime;
        area.ElapsedTimeSinceLastHealingTick += frame.DeltaTime;
    }
}
