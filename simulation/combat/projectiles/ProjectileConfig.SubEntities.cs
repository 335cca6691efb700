/*
 * Spawns the entities that a projectile brings forth in its first tick, at a hit, at a kill or at
 * its end. ProjectileSystem calls OnSpawnAction, Projectile.End calls OnDestroyAction, and
 * OnHitAction calls SpawnArea and SpawnOnHit. They find the spot with PlaceFor and hand on the
 * shooter and chosen values through Inherit. Inherit reads the projectile's current values, so it
 * has to run while the projectile still exists.
 */
namespace Draskel.Simulation;

// Explosions, flames and splinters that come from a projectile.
public sealed partial class ProjectileConfig
{
    private static readonly Fixed AboveGround = Fixed.Ratio(1, 100);

    /// <summary>With <c>OnSpawn</c>, spawns <c>OnSpawnSubEntityPrefab</c>. Called in the projectile's first tick.</summary>
    public void OnSpawnAction(Frame frame, EntityHandle entity, ref Projectile projectile)
    {
        // Spawns isn't used for this test because it also demands a SubEntityPrefab, which plays
        // no part at this moment.
        if ((SubEntitySpawnType & SubEntityMoments.OnSpawn) != 0 && !OnSpawnSubEntityPrefab.Id.IsNone)
        {
            ref var transform = ref frame.Ref<Transform3D>(entity);
            // The offset turns with the projectile: (0, 0, 1) is one unit ahead of it, whichever
            // way it faces.
            var place = PlaceFor(frame, projectile, transform.Position + (transform.Rotation * OnSpawnSubEntitySpawnOffset));
            Inherit(frame, projectile, frame.SpawnAt(OnSpawnSubEntityPrefab.Id, place, FixedQuaternion.LookRotation(transform.Forward)));
        }

        // Touch raises HitCount only after this call, so a count of 1 or more was set before the
        // first update. Finding no target in reach ends the projectile, which is why Update checks
        // for it afterwards.
        if (projectile.Ricochet && projectile.TargetEntity.IsNone && projectile.HitCount >= 1)
            projectile.TurnToNextTarget(frame, entity, default);
    }

    /// <summary>Spawns what the projectile leaves behind. Runs when it ends, while it still exists.</summary>
    public void OnDestroyAction(Frame frame, EntityHandle entity, ref Projectile projectile)
    {
        if (SubEntityPrefab.Id.IsNone || !IsDue(frame, entity, projectile) || !frame.TryGet(entity, out Transform3D transform)) return;

        var place = PlaceFor(frame, projectile, transform.Position);
        // A count of zero spawns nothing. All parts start at the same place, and those that aren't
        // projectiles keep the identity rotation.
        for (var i = 0; i < projectile.SubEntityCount; i++)
        {
            var part = frame.SpawnAt(SubEntityPrefab.Id, place, FixedQuaternion.Identity);
            Inherit(frame, projectile, part);
            if (!frame.Has<Projectile>(part) || !frame.Has<Transform3D>(part)) continue;

            // Several splinters fan out around the direction in which the projectile flew.
            var fan = projectile.SubEntityAngle;
            var gaps = projectile.SubEntityCount - 1;
            // With 3 parts and an angle of 60 there are 2 gaps, which gives -30, 0 and 30 degrees.
            // A single part has no gap to divide by and flies straight on.
            var aside = FixedQuaternion.AngleAxis(gaps == 0 ? 0 : (fan * i / gaps) - (fan / 2), FixedVector3.Up);
            // Steer reads Forward, so for a DirectionBased splinter without a target this rotation
            // decides where it flies.
            frame.Ref<Transform3D>(part).Rotation = FixedQuaternion.LookRotation(transform.Forward) * aside;
        }
    }

    /// <summary>
    /// The moments are flags, and one that applies is enough. Time and distance compare with &gt;=,
    /// while Update ends a projectile only beyond its limit, so one that expired by a limit also
    /// passes the matching test here.
    /// </summary>
    private bool IsDue(Frame frame, EntityHandle entity, in Projectile projectile)
    {
        var isTimeUp = projectile.ShallExpireWithLifeTime && projectile.LifeTime >= projectile.MaxLifeTime;
        var isFarEnough = projectile.ShallExpireWithTraveledDistance && projectile.TraveledDistance >= projectile.Reach;
        if (Spawns(SubEntityMoments.OnDestroy)) return true;
        if (Spawns(SubEntityMoments.OnDestroyWithTime) && isTimeUp) return true;
        if (Spawns(SubEntityMoments.OnDestroyWithDistance) && isFarEnough) return true;
        return Spawns(SubEntityMoments.OnDestroyWithTargetDeath)
            && frame.TryGet(entity, out EntityMotionReplicator motion) && frame.IsDead(motion.LinkedEntity);
    }

    private void SpawnArea(Frame frame, EntityHandle entity, in Projectile projectile)
    {
        // The area appears where the projectile is, not at the middle of the killed target.
        var place = PlaceFor(frame, projectile, frame.Ref<Transform3D>(entity).Position);
        var part = frame.SpawnAt(SubEntityPrefab.Id, place, FixedQuaternion.Identity);
        if (!frame.Has<Projectile>(part)) Inherit(frame, projectile, part);
    }

    private void SpawnOnHit(Frame frame, EntityHandle entity, in Projectile projectile)
    {
        var place = PlaceFor(frame, projectile, frame.Ref<Transform3D>(entity).Position);
        var part = frame.SpawnAt(SubEntityPrefab.Id, place, FixedQuaternion.Identity);
        // Must come before the search below, which compares the shooter that Inherit writes.
        Inherit(frame, projectile, part);
        if (!frame.Has<Projectile>(part) || !frame.Ref<Projectile>(part).OneAtOncePerEmitter) return;

        ref var own = ref frame.Ref<Projectile>(part);
        // If the same shooter already has a projectile of this config, the new one goes and the
        // older one stays.
        foreach (var other in frame.Each<Projectile>())
        {
            ref var known = ref frame.Ref<Projectile>(other);
            if (other == part || known.Config.Id != own.Config.Id || known.Emitter != own.Emitter) continue;
            frame.Destroy(part);
            return;
        }
    }

    /// <summary>Makes the projectile's shooter also the shooter of an entity that the projectile has spawned. If designers want it, the entity's damage and
    /// size depend on the projectile's.</summary>
    private static void Inherit(Frame frame, in Projectile projectile, EntityHandle part)
    {
        frame.Signals.OnClaimed(part, projectile.Emitter);
        // A part with both components is treated as a damage area only. Without the inherit flags
        // it keeps its own damage and radius; with a factor of 0.5, a projectile damage of 30
        // gives 15.
        if (frame.Has<DamageArea>(part))
        {
            ref var area = ref frame.Ref<DamageArea>(part);
            if (projectile.SubEntityInheritDamage) area.Damage = (projectile.SubEntityDamageFactor * projectile.Damage).RoundToInt();
            if (projectile.SubEntityInheritRadius) area.Radius = projectile.SubEntityRadiusFactor * projectile.TargetsCollisionRadius;
            area.CriticalHitChances = projectile.CriticalHitChances;
            area.CriticalHitDamageMultiplier = projectile.CriticalHitDamageMultiplier;
        }
        else if (frame.Has<Projectile>(part))
        {
            ref var shot = ref frame.Ref<Projectile>(part);
            // The shooter also decides how long the new projectile lives, as HasLostShooter looks
            // at it in each update.
            shot.Emitter = projectile.Emitter;
            if (projectile.SubEntityInheritDamage) shot.Damage = (projectile.SubEntityDamageFactor * projectile.Damage).RoundToInt();
            if (projectile.SubEntityInheritRadius)
                shot.TargetsCollisionRadius = projectile.SubEntityRadiusFactor * projectile.TargetsCollisionRadius;
        }
    }

    private static FixedVector3 PlaceFor(Frame frame, in Projectile projectile, FixedVector3 place)
    {
        if (!projectile.SpawnSubEntityOnGround) return place;
        // Searches 1000 units straight down. From a height of 5 above ground at 0, the result is
        // 0.01; if nothing is hit, the place stays in the air.
        var deep = place - new FixedVector3(0, 1000, 0);
        return frame.Physics.LineCast(place, deep, projectile.ObstaclesLayerMask, QueryOptions.Solid, out var ground)
            ? ground.Point + new FixedVector3(0, AboveGround, 0)
            : place;
    }
}
