/*
 * Takes a projectile through each tick: shooter check, spawn and hit effects, limits, the entity
 * it sticks to, and movement last. Hits are therefore tested where the previous tick left it.
 * Several steps can destroy the projectile, so Update looks for the component again before it goes
 * on. OnAdded and OnRemoved frame its life by allocating and freeing the list of hit entities that
 * Touch fills.
 */
namespace Draskel.Simulation;

/// <summary>Lets projectiles fly, hit and end.</summary>
public sealed class ProjectileSystem : EntitySystem<Projectile, Transform3D>,
    IAdded<Projectile>, IRemoved<Projectile>, ISignalOnTargetChanged
{
    public void OnAdded(Frame frame, EntityHandle entity, ref Projectile projectile)
    {
        projectile.HitEntities = frame.Heap.Allocate<EntityHandle>();
        projectile.Init(frame, entity);
    }

    public void OnRemoved(Frame frame, EntityHandle entity, ref Projectile projectile) => frame.Heap.Free(ref projectile.HitEntities);

    public void OnTargetChanged(Frame frame, EntityHandle source, EntityHandle newTarget)
    {
        if (frame.Has<Projectile>(source)) frame.Ref<Projectile>(source).TargetEntity = newTarget;
    }

    public override void Update(Frame frame, EntityHandle entity, ref Projectile projectile, ref Transform3D transform)
    {
        if (!frame.Has<PhysicsCollider3D>(entity)) return;
        if (HasLostShooter(frame, entity, projectile.Emitter))
        {
            // Destroy skips End, so nothing is left behind and no ProjectileDestroyed event is
            // raised.
            frame.Destroy(entity);
            return;
        }

        if (projectile.Config.Find(frame) is { } config)
        {
            // LifeTime grows only at the end of Update, so it is 0 just in the first full tick.
            if (projectile.LifeTime == 0) config.OnSpawnAction(frame, entity, ref projectile);
            if (frame.Has<Projectile>(entity)) config.OnUpdateAction(frame, entity, ref projectile);
            if (!frame.Has<Projectile>(entity)) return;
        }

        var isTimeUp = projectile.ShallExpireWithLifeTime && projectile.LifeTime > projectile.MaxLifeTime;
        if (isTimeUp || (projectile.ShallExpireWithTraveledDistance && projectile.TraveledDistance > projectile.Reach))
        {
            projectile.End(frame, entity, hasExpired: true);
            return;
        }

        if (projectile.StickOnHit && frame.TryGet(entity, out EntityMotionReplicator motion)
            && (frame.HasLeft(motion.LinkedEntity) || frame.IsDead(motion.LinkedEntity)))
        {
            // End runs OnDestroyAction, which lets OnDestroyWithTargetDeath spawn its parts.
            projectile.End(frame, entity);
            return;
        }

        // While the projectile waits or sticks, its LifeTime still runs on. GetProgress subtracts
        // the delay again.
        if (!projectile.IsStuck && projectile.LifeTime >= projectile.TravelStartDelay)
        {
            var before = transform.Position;
            projectile.Travel(frame, entity);
            if (!frame.Has<Projectile>(entity)) return;

            // Measures the real movement, including the arc, so hops use up reach too.
            var way = transform.Position - before;
            projectile.TraveledDistance += way.Length;
            if (!projectile.DoNotLookAtTravelDirection && FixedQuaternion.TryLookRotation(way, out var rotation))
                transform.Rotation = rotation;
        }

        projectile.LifeTime += frame.DeltaTime;
    }

    /// <summary>Shots end with their shooter. Orbs that circle him wait while a defibrillator brings him back, as his dog and his drone do: they are a reward for the
    /// rest of the raid.</summary>
    private static bool HasLostShooter(Frame frame, EntityHandle projectile, EntityHandle shooter)
    {
        // Only a projectile linked to its own shooter counts as circling; one stuck to somebody
        // else ends as soon as the shooter is dead.
        var circlesShooter = frame.TryGet(projectile, out EntityMotionReplicator motion) && motion.LinkedEntity == shooter;
        return frame.HasLeft(shooter) || (circlesShooter ? frame.IsDeadForGood(shooter) : frame.IsDead(shooter));
    }
}
