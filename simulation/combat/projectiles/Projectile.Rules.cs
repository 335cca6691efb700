namespace Draskel.Simulation;

public partial struct Projectile
{
    public readonly Fixed Speed => TravelSpeed + CurrentTravelSpeedRandomness;

    /// <summary>How far the projectile can fly.</summary>
    public readonly Fixed Reach => MaxTraveledDistance + CurrentTravelDistanceRandomness;

    /// <summary>How many seconds the projectile takes for a distance.</summary>
    public readonly Fixed SecondsFor(Fixed distance) => MaxLifeTime > 0 ? MaxLifeTime : Speed == 0 ? 0 : distance / Speed;

    /// <summary>Whether the projectile kills the target and flies on. Such a hit doesn't count toward <c>MaxPiercesCount</c>.</summary>
    public readonly bool PiercesByKilling(Frame frame, EntityHandle other) =>
        ShallPierceOnKill && frame.Has<Health>(other) && frame.Ref<Health>(other).CurrentValue - Damage < 1;

    public void Init(Frame frame, EntityHandle entity)
    {
        // This start is preliminary: the projectile's creator moves it next, and sets the true start where it matters.
        if (frame.TryGet(entity, out Transform3D transform)) InitialPosition = transform.Position;
        EntityRef = entity;
        IsInitialized = true;
        CurrentTravelDistanceRandomness = frame.RNG.Next(-MaxTraveledDistanceRandomness, MaxTraveledDistanceRandomness);
        CurrentTravelSpeedRandomness = frame.RNG.Next(-TravelSpeedRandomness, TravelSpeedRandomness);
    }

    /// <summary>Ends the projectile, which may leave an explosion or other things behind.</summary>
    public void End(Frame frame, EntityHandle entity, bool hasExpired = false)
    {
        Config.Find(frame)?.OnDestroyAction(frame, entity, ref this);
        frame.Events.ProjectileDestroyed(entity);
        if (hasExpired) frame.Signals.OnProjectileDestroyed(entity);

        // An enemy that is itself the projectile stays for a while, as the killer of everybody who dies in its blast.
        if (frame.Has<Enemy>(entity)) Enemy.Burst(frame, entity);
        else frame.Destroy(entity);
    }

    /// <summary>Stops the projectile at something that it can't pierce: it sticks there, or ends.</summary>
    public void Stop(Frame frame, EntityHandle entity, EntityHandle other)
    {
        if (StickOnHit) StickOn(frame, entity, other);
        else End(frame, entity);
    }

    /// <summary>Sticks the projectile to <c>other</c>, with which it then moves, or to the spot where it is. It touches nothing any more.</summary>
    public void StickOn(Frame frame, EntityHandle entity, EntityHandle other)
    {
        if (frame.Has<EntityMotionReplicator>(entity)
            && frame.TryGet(other, out Transform3D carrier) && frame.TryGet(entity, out Transform3D own))
        {
            ref var motion = ref frame.Ref<EntityMotionReplicator>(entity);
            motion.LinkedEntity = other;
            motion.LocalOffset = true;
            motion.Offset = carrier.Rotation.Inverse * (own.Position - carrier.Position);
            motion.RelativeRotation = new FixedVector3(0, FixedVector3.SignedAngle(own.Forward, carrier.Forward, FixedVector3.Down), 0);
        }

        TargetsCollisionRadius = 0;
        IsStuck = true;
        if (frame.Has<PhysicsCollider3D>(entity)) frame.Ref<PhysicsCollider3D>(entity).Shape.Radius = 0;
    }

    /// <summary>Turns the projectile to its next target after a hit. If none is in reach, the projectile ends.</summary>
    public void TurnToNextTarget(Frame frame, EntityHandle entity, HeapList<EntityHandle> ignored)
    {
        if (!frame.Has<TargetProvider>(entity) || !frame.TryGet(entity, out Transform3D transform)) return;
        ref var provider = ref frame.Ref<TargetProvider>(entity);
        var target = provider.GetTarget(frame, entity, new()
        {
            Origin = transform.Position, Direction = transform.Forward, Distance = provider.Distance, ToleranceAngle = 360,
            Targets = TargetsLayerMask, VisualObstacles = ObstaclesLayerMask, IgnoredEntities = ignored,
        });

        TargetEntity = target;
        if (!frame.TryGet(target, out Transform3D place)
            || FixedVector3.Distance(transform.Position, place.Position) > Reach - TraveledDistance)
            End(frame, entity);
    }
}
