/*
 * Turns trigger contacts into stacks of invisibility for one team, and destroys the area when its
 * time is up. Init has to run first, since it allocates the HiddenEntities list that all later
 * steps read. OnClaimed then sets the emitter and the team by which Concerns filters contacts.
 * Enter and exit both go through the list, and Free empties it when the area is removed.
 */
namespace Draskel.Simulation;

/// <summary>Hides the characters of the area's team while they stand inside.</summary>
public sealed class InvisibilityAreaSystem : EntitySystem<InvisibilityArea, Transform3D, PhysicsCollider3D>,
    IAdded<InvisibilityArea>, IRemoved<InvisibilityArea>, ISignalOnTriggerEnter3D, ISignalOnTriggerExit3D, ISignalOnClaimed
{
    /// <summary>
    /// Compared for equality, so of all negative durations just -1 lasts. With a Duration of 0 or
    /// -2, the area is destroyed in its first update, since a LifeTime of 0 has already reached it.
    /// </summary>
    private static readonly Fixed Endless = -1;

    public void OnAdded(Frame frame, EntityHandle entity, ref InvisibilityArea area) => area.Init(frame);

    public void OnRemoved(Frame frame, EntityHandle entity, ref InvisibilityArea area) => area.Free(frame);

    public void OnClaimed(Frame frame, EntityHandle thing, EntityHandle owner)
    {
        if (!frame.Has<InvisibilityArea>(thing)) return;
        ref var area = ref frame.Ref<InvisibilityArea>(thing);
        area.Emitter = owner;
        if (frame.TryGet(owner, out PlayerLink link)) area.TeamId = link.TeamId;
    }

    public override void Update(
        Frame frame, EntityHandle entity, ref InvisibilityArea area, ref Transform3D transform, ref PhysicsCollider3D collider)
    {
        // LifeTime grows at the end of the update, so the next one no longer finds 0 here and
        // raises no second event.
        if (area.LifeTime == 0) frame.Events.InvisibilityAreaSpawned(entity, area.Emitter);
        if (area.Duration != Endless && area.LifeTime >= area.Duration)
        {
            frame.Destroy(entity);
            frame.Events.InvisibilityAreaDestroyed(entity);
            return;
        }

        area.LifeTime += frame.DeltaTime;
    }

    public void OnTriggerEnter3D(Frame frame, TriggerContact contact)
    {
        if (!Concerns(frame, contact)) return;
        frame.Ref<InvisibilityArea>(contact.Entity).AddHiddenEntity(frame, contact.Entity, contact.Other);
        frame.Events.EntityEnteredInvisibilityArea(contact.Entity, contact.Other);
    }

    public void OnTriggerExit3D(Frame frame, TriggerContact contact)
    {
        if (!Concerns(frame, contact)) return;
        frame.Ref<InvisibilityArea>(contact.Entity).RemoveHiddenEntity(frame, contact.Other);
        frame.Events.EntityExitedInvisibilityArea(contact.Entity, contact.Other);
    }

    private static bool Concerns(Frame frame, TriggerContact contact) =>
        frame.TryGet(contact.Entity, out InvisibilityArea area) && frame.TryGet(contact.Other, out PlayerLink link)
        && link.TeamId == area.TeamId;
}

public partial struct InvisibilityArea
{
    private static readonly QString64 Reason = "InvisibilityArea";

    public void Init(Frame frame)
    {
        HiddenEntities = frame.Heap.Allocate<EntityHandle>();
        // An emitter that is set already gives its team here. One that is named by a claim does so
        // in OnClaimed.
        if (frame.TryGet(Emitter, out PlayerLink link)) TeamId = link.TeamId;
    }

    public readonly void AddHiddenEntity(Frame frame, EntityHandle area, EntityHandle entity)
    {
        var hidden = frame.Heap.List(HiddenEntities);
        // Keeps each entity on the list once, so that a repeated enter adds no second stack.
        if (hidden.Contains(entity)) return;
        hidden.Add(entity);
        if (frame.Has<Target>(entity)) frame.Ref<Target>(entity).AddInvisibilityStack(frame, area, entity, Reason, InvisibilityType);
    }

    public readonly void RemoveHiddenEntity(Frame frame, EntityHandle entity)
    {
        // Remove is false for an entity that isn't on the list, so an exit without an enter before
        // it takes off no stack.
        if (frame.Heap.List(HiddenEntities).Remove(entity) && frame.Has<Target>(entity))
            frame.Ref<Target>(entity).RemoveInvisibilityStack(frame, Reason, entity);
    }

    /// <summary>Frees the memory of an area that is removed. Its characters are shown again first: otherwise, they would stay hidden for ever.</summary>
    public void Free(Frame frame)
    {
        // RemoveHiddenEntity shortens this same list, which ends the loop. The list may be freed
        // only after that.
        var hidden = frame.Heap.List(HiddenEntities);
        while (hidden.Count > 0) RemoveHiddenEntity(frame, hidden[hidden.Count - 1]);
        frame.Heap.Free(ref HiddenEntities);
    }
}
