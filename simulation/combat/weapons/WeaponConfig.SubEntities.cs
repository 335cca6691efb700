namespace Draskel.Simulation;

// Things that a weapon spawns besides its shots.
public partial class WeaponConfig
{
    /// <summary>A point given in an entity's own axes: right, up, forward.</summary>
    protected static FixedVector3 PointAt(in Transform3D transform, FixedVector3 offset) =>
        transform.Position + (transform.Rotation * offset);

    /// <summary>Spawns an entity that belongs to the weapon's holder. It follows the holder if its prototype allows that.</summary>
    protected static EntityHandle SpawnFor(
        Frame frame, EntityHandle holder, AssetRefEntityPrototype prototype, FixedVector3 position, FixedQuaternion rotation)
    {
        var entity = frame.SpawnFor(holder, prototype.Id, position, rotation);
        if (frame.Has<EntityMotionReplicator>(entity)) frame.Ref<EntityMotionReplicator>(entity).LinkedEntity = holder;
        return entity;
    }

    /// <summary>Finds a target within the projectile's reach, on any side of the holder. False: there is none, and <c>target</c> is the holder's own
    /// position.</summary>
    protected static bool TryFindTarget(Frame frame, EntityHandle holder, EntityHandle projectile, out FixedVector3 target)
    {
        ref var provider = ref frame.Ref<TargetProvider>(holder);
        ref var shot = ref frame.Ref<Projectile>(projectile);
        var transform = frame.Ref<Transform3D>(holder);
        var found = provider.GetTarget(frame, holder, new()
        {
            Origin = transform.Position, Direction = transform.Forward,
            Distance = shot.Reach, ToleranceAngle = 360,
            Targets = provider.TargetsLayerMask, VisualObstacles = provider.VisualObstaclesLayerMask,
        });
        var isFound = frame.Has<Transform3D>(found);
        target = isFound ? frame.Ref<Transform3D>(found).Position : transform.Position;
        return isFound;
    }

    protected static void Launch(Frame frame, EntityHandle holder, EntityHandle projectile, FixedVector3 from, FixedVector3 to)
    {
        frame.Ref<Transform3D>(projectile).Position = from;
        ref var shot = ref frame.Ref<Projectile>(projectile);
        shot.EntityRef = projectile;
        shot.Emitter = holder;
        shot.InitialPosition = from;
        shot.Destination = to;
        frame.Events.ProjectileSpawned(projectile, holder);
    }

    private void SpawnOnReload(Frame frame, EntityHandle holder)
    {
        if (!frame.TryGet(holder, out Transform3D transform)) return;
        var place = PointAt(transform, OnReloadingStartedSubEntityOffset);
        var entity = SpawnFor(frame, holder, OnReloadingStartedSubEntityPrototype, place, FixedQuaternion.Identity);
        if (frame.Has<Transform3D>(entity) && frame.Has<Projectile>(entity) && frame.Has<TargetProvider>(holder))
        {
            var end = place + (transform.Forward * frame.Ref<Projectile>(entity).MaxTraveledDistance);
            end.Y = transform.Position.Y;

            // Without a target in reach the projectile comes down on its own holder.
            if (OnReloadingSubEntityAutoAim) TryFindTarget(frame, holder, entity, out end);
            else if (FixedQuaternion.TryLookRotation(end - place, out var rotation)) frame.Ref<Transform3D>(entity).Rotation = rotation;
            Launch(frame, holder, entity, place, end);
        }

        frame.Events.EntityAction(holder, OnReloadingEffectName);
    }

    private void SpawnOnOverheat(Frame frame, EntityHandle holder)
    {
        if (!frame.TryGet(holder, out Transform3D transform)) return;
        var entity = SpawnFor(frame, holder, OnOverheatingStartedSubEntityPrototype, transform.Position, FixedQuaternion.Identity);
        if (frame.Has<Transform3D>(entity) && frame.Has<Projectile>(entity) && frame.Has<TargetProvider>(holder)
            && TryFindTarget(frame, holder, entity, out var target))
            Launch(frame, holder, entity, PointAt(transform, OnReloadingStartedSubEntityOffset), target);
    }
}
