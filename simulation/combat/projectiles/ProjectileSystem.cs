namespace Draskel.Simulation;

/// Lets projectiles fly, hit and end.
public sealed class ProjectileSystem : EntitySystem<Projectile, Transform3D>,
    IAdded<Projectile>, IRemoved<Projectile>, ISignalOnTriggerEnter3D, ISignalOnTargetChanged
{
    private static readonly Fixed QuarterUnit = Fixed.Ratio(1, 4);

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
        if (IsDeadOrGone(frame, projectile.Emitter))
        {
            frame.Destroy(entity);
            return;
        }

        if (projectile.Config.Find(frame) is { } config)
        {
            if (projectile.LifeTime == 0) config.OnSpawnAction(frame, entity, ref projectile);
            if (frame.Has<Projectile>(entity)) config.OnUpdateAction(frame, entity, ref projectile);
            if (!frame.Has<Projectile>(entity)) return;
        }

        if ((projectile.ShallExpireWithLifeTime && projectile.LifeTime > projectile.MaxLifeTime)
            || (projectile.ShallExpireWithTraveledDistance && projectile.TraveledDistance > projectile.Reach))
        {
            projectile.End(frame, entity, hasExpired: true);
            return;
        }

        if (projectile.StickOnHit && frame.TryGet(entity, out EntityMotionReplicator motion) && IsDeadOrGone(frame, motion.LinkedEntity))
        {
            projectile.End(frame, entity);
            return;
        }

        if (!projectile.IsStuck && projectile.LifeTime >= projectile.TravelStartDelay)
        {
            var before = transform.Position;
            projectile.Travel(frame, entity);
            if (!frame.Has<Projectile>(entity)) return;

            var way = transform.Position - before;
            projectile.TraveledDistance += way.Length;
            if (!projectile.DoNotLookAtTravelDirection && FixedQuaternion.TryLookRotation(way, out var rotation))
                transform.Rotation = rotation;
        }

        projectile.LifeTime += frame.DeltaTime;
    }

    /// Only projectiles whose collider other bodies set off; most look for their targets themselves.
    public void OnTriggerEnter3D(Frame frame, TriggerContact contact)
    {
        if (!frame.Has<Projectile>(contact.Entity)) return;
        var (entity, other) = (contact.Entity, contact.Other);
        ref var projectile = ref frame.Ref<Projectile>(entity);
        if (projectile.IsStuck || (!contact.IsStatic && other == projectile.Emitter)) return;

        // Whole seconds here, unlike for those who look themselves.
        var secondsSinceHit = (frame.Clock - projectile.LastHitFrameNumber) / frame.UpdateRate;
        if (projectile.MinDelayBetweenHits > 0 && projectile.MinDelayBetweenHits > secondsSinceHit) return;

        var hits = frame.Heap.List(projectile.HitEntities);
        if (!projectile.CanHitSameEntityMultipleTimes && hits.Contains(other)) return;
        if (projectile.Bounces == 0 && !projectile.PiercesByKilling(frame, other)) projectile.HitCount++;
        projectile.Config.Find(frame)?.OnHitAction(frame, entity, ref projectile, contact);
        if (!frame.TryGet(entity, out Transform3D transform)) return;

        if (contact is { IsStatic: true, IsStaticTrigger: false } && projectile.Bounces == 0)
        {
            frame.Events.ProjectileHit(projectile.Emitter, entity, entity, transform.Position - (transform.Forward * QuarterUnit));
            projectile.LastHitFrameNumber = frame.Clock;
            projectile.Stop(frame, entity, default);
            return;
        }

        if (frame.TryGet(other, out Transform3D place))
        {
            var between = (transform.Position + place.Position) / 2;
            between.Y = transform.Position.Y;
            frame.Events.ProjectileHit(projectile.Emitter, entity, entity, between);
            projectile.LastHitFrameNumber = frame.Clock;
            if (!hits.Contains(other)) hits.Add(other);
        }

        if (projectile.HitCount > projectile.MaxPiercesCount) projectile.Stop(frame, entity, other);
        else if (projectile.Ricochet) projectile.TurnToNextTarget(frame, entity, projectile.HitEntities);
    }

    /// Those who leave, and the dead of a deathmatch, are gone at once. Their shots would spare no team any more.
    private static bool IsDeadOrGone(Frame frame, EntityHandle entity) => frame.HasLeft(entity) || frame.IsDead(entity);
}
