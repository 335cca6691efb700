namespace Draskel.Simulation;

public sealed partial class ProjectileConfig
{
    /// <summary>How far the normal of a surface must point up for the surface to be a floor. Steeper ones are walls.</summary>
    private static readonly Fixed FloorNormal = Fixed.FromRaw(64880);

    /// <summary>The radius of a projectile's middle. Walls stop only this middle. The whole projectile may be wider than a body: if walls stopped all of it, it
    /// couldn't hit targets that stand beside a wall.</summary>
    internal static readonly Fixed Core = Fixed.Ratio(2, 10);

    /// <summary>Hits everything that the projectile touches in this tick, which may end the projectile.</summary>
    public void OnUpdateAction(Frame frame, EntityHandle entity, ref Projectile projectile)
    {
        if (projectile.TargetsCollisionRadius <= 0) return;
        if (projectile.MinDelayBetweenHits > 0
            && frame.SecondsSince(projectile.LastHitFrameNumber) < projectile.MinDelayBetweenHits) return;

        var options = projectile.DestroySubEntitiesOnHit ? QueryOptions.All : QueryOptions.Solid;
        var centre = CentreOf(frame, entity);
        var radius = projectile.TargetsCollisionRadius;
        foreach (ref readonly var hit in frame.Physics.OverlapSphere(centre, radius, projectile.TargetsLayerMask, options))
        {
            if (hit.Entity == entity) continue;
            if (hit.IsStatic && projectile.Bounces > 0)
            {
                if (hit.Normal.Y <= FloorNormal) Bounce(frame.Ref<Transform3D>(entity).Position, hit.Normal, ref projectile);
                continue;
            }

            if (projectile.DestroySubEntitiesOnHit && SetsOff(frame, projectile, hit.Entity)) continue;
            if (hit.IsTrigger && !hit.IsStatic) continue;
            if (hit.Entity == projectile.Emitter && !hit.IsStatic)
            {
                if (!projectile.ComeBackToEmitter || projectile.LifeTime <= 1) continue;
                projectile.End(frame, entity);
                return;
            }

            var isWall = !frame.Has<Health>(hit.Entity);
            if (isWall && FixedVector3.Dot(centre - hit.Point, hit.Normal) > Core) continue;
            if (!Touch(frame, entity, ref projectile, hit, isWall)) return;
        }
    }

    /// <summary>Hits an entity or a wall. False: the projectile flies no farther. No projectile pierces a wall.</summary>
    private bool Touch(Frame frame, EntityHandle entity, ref Projectile projectile, in PhysicsHit hit, bool isWall)
    {
        var other = hit.Entity;
        var hits = frame.Heap.List(projectile.HitEntities);
        var isKnown = hits.Contains(other);
        if (isKnown && !projectile.CanHitSameEntityMultipleTimes) return true;

        if (!projectile.PiercesByKilling(frame, other)) projectile.HitCount++;
        OnHitAction(frame, entity, ref projectile, other);
        if (!frame.Has<Projectile>(entity)) return false;

        frame.Events.ProjectileHit(projectile.Emitter, entity, other, hit.Point);
        projectile.LastHitFrameNumber = frame.Clock;
        if (!isKnown) hits.Add(other);
        if (isWall || projectile.HitCount > projectile.MaxPiercesCount)
        {
            projectile.Stop(frame, entity, other);
            return false;
        }

        if (projectile.Ricochet) projectile.TurnToNextTarget(frame, entity, projectile.HitEntities);
        return frame.Has<Projectile>(entity) && !projectile.IsStuck;
    }

    /// <summary>Turns the rest of the projectile's way at a wall, as a mirror does with light.</summary>
    private static void Bounce(FixedVector3 position, FixedVector3 normal, ref Projectile projectile)
    {
        // After a bounce the projectile still touches the wall, but already flies away from it.
        var course = (projectile.Destination - projectile.InitialPosition).XOZ;
        if (FixedVector3.Dot(course, normal) >= 0) return;

        var way = FixedVector3.Reflect(course, normal).XOZ.Normalized;
        var left = (projectile.Destination - position).XOZ.Length;
        var height = projectile.Destination.Y;
        projectile.Destination = position + (way * left);
        projectile.Destination.Y = height;
        projectile.InitialPosition = projectile.Destination - (way * course.Length);
    }

    /// <summary>Ends a damage area through which a projectile of the same shooter flies. False: <c>other</c> isn't one.</summary>
    private bool SetsOff(Frame frame, in Projectile projectile, EntityHandle other)
    {
        if (SubEntityPrefab.Id.IsNone || !frame.Has<DamageArea>(other)) return false;
        ref var area = ref frame.Ref<DamageArea>(other);
        if (area.Emitter != projectile.Emitter) return false;

        area.End(frame, other);
        return true;
    }

    private static FixedVector3 CentreOf(Frame frame, EntityHandle entity)
    {
        ref var transform = ref frame.Ref<Transform3D>(entity);
        frame.TryGet(entity, out PhysicsCollider3D collider);
        return collider.Shape.Offset == default ? transform.Position : transform.Position + (transform.Rotation * collider.Shape.Offset);
    }
}
