/*
 * Keeps a list of the entities that each area affects and ties their speed change to their stay on
 * it. OnAdded must come first, since it allocates the list; entering adds to it, leaving takes
 * from it, and OnRemoved ends the effect on those still listed before it frees the list. Update
 * only counts the area's life and destroys it when its time is up.
 */
namespace Draskel.Simulation;

/// <summary>Ground on which everybody but the emitter's team is faster or slower.</summary>
public sealed class SpeedModifierAreaSystem : EntitySystem<SpeedModifierArea, Transform3D, PhysicsCollider3D>,
    IAdded<SpeedModifierArea>, IRemoved<SpeedModifierArea>, ISignalOnTriggerEnter3D, ISignalOnTriggerExit3D, ISignalOnClaimed
{
    public void OnAdded(Frame frame, EntityHandle entity, ref SpeedModifierArea area) => area.Init(frame);

    public void OnRemoved(Frame frame, EntityHandle entity, ref SpeedModifierArea area) => area.Free(frame);

    /// <summary>
    /// Init reads the team from the emitter known when the area is added, but SpawnFor claims the
    /// area only after spawning it, so the team is read again here. Claim before anybody enters:
    /// effects are given and removed with the emitter as their source.
    /// </summary>
    public void OnClaimed(Frame frame, EntityHandle thing, EntityHandle owner)
    {
        if (!frame.Has<SpeedModifierArea>(thing)) return;
        ref var area = ref frame.Ref<SpeedModifierArea>(thing);
        area.Emitter = owner;
        if (frame.TryGet(owner, out PlayerLink link)) area.TeamId = link.TeamId;
    }

    public override void Update(
        Frame frame, EntityHandle entity, ref SpeedModifierArea area, ref Transform3D transform, ref PhysicsCollider3D collider)
    {
        if (area.LifeTime == 0) frame.Events.SpeedModifierAreaSpawned(entity, area.Emitter);
        if (area.Duration != SpeedModifierArea.Endless && area.LifeTime >= area.Duration)
        {
            frame.Destroy(entity);
            frame.Events.SpeedModifierAreaDestroyed(entity);
            return;
        }

        area.LifeTime += frame.DeltaTime;
    }

    public void OnTriggerEnter3D(Frame frame, TriggerContact contact)
    {
        if (!Concerns(frame, contact)) return;
        frame.Ref<SpeedModifierArea>(contact.Entity).AddImpactedEntity(frame, contact.Other);
        frame.Events.EntityEnteredSpeedModifierArea(contact.Entity, contact.Other);
    }

    public void OnTriggerExit3D(Frame frame, TriggerContact contact)
    {
        // Goes by the list instead of asking Concerns again, so an effect once given ends even if
        // the teams have changed. Mates were never listed and cause no exit event.
        if (frame.Has<SpeedModifierArea>(contact.Entity)
            && frame.Ref<SpeedModifierArea>(contact.Entity).RemoveImpactedEntity(frame, contact.Other))
        {
            frame.Events.EntityExitedSpeedModifierArea(contact.Entity, contact.Other);
        }
    }

    private static bool Concerns(Frame frame, TriggerContact contact)
    {
        if (!frame.TryGet(contact.Entity, out SpeedModifierArea area) || !frame.Has<SpeedModifier>(contact.Other)) return false;
        // Whoever has no PlayerLink is no mate, so only Spares can exempt it.
        var isMate = frame.TryGet(contact.Other, out PlayerLink link) && link.TeamId == area.TeamId;
        return !isMate && !frame.Spares(area.Emitter, contact.Other);
    }
}
