namespace Draskel.Simulation;

public partial struct Projectile
{
    /// <summary>Moves the projectile for one tick, which may end it. Projectiles of the type <c>AutoGuided</c> are moved by other systems.</summary>
    public void Travel(Frame frame, EntityHandle entity)
    {
        if (!IsInitialized) return;
        ref var transform = ref frame.Ref<Transform3D>(entity);
        if (ProjectileTravelType == ProjectileTravelType.DirectionBased)
        {
            Steer(frame, transform);
            transform.Position += Velocity * frame.DeltaTime;
        }
        else if (ProjectileTravelType == ProjectileTravelType.DestinationBased)
        {
            var progress = GetProgress();
            transform.Position = PlaceAt(progress);
            if (ShallExpireOnDestinationReached && progress >= 1) End(frame, entity, hasExpired: true);
        }
    }

    /// <summary>Sets the velocity: straight on, or toward the projectile's target.</summary>
    private void Steer(Frame frame, in Transform3D transform)
    {
        var forward = transform.Forward;
        var direction = forward;
        var acceleration = Acceleration;
        if (!TargetEntity.IsNone)
        {
            if (frame.TryGet(TargetEntity, out Transform3D target)) direction = (target.Position - transform.Position).Normalized.XOZ;
            var widest = MoveTowardTargetAngle == 0 ? 360 : MoveTowardTargetAngle;
            acceleration *= 1 - Fixed.Clamp01(FixedVector3.Angle(forward, direction) / widest);
        }

        if (Acceleration == 0)
        {
            Velocity = direction * Speed;
            return;
        }

        Velocity += direction * (acceleration * frame.DeltaTime);
        if (Velocity.Length > Speed) Velocity = Velocity.Normalized * Speed;
    }

    /// <summary>The share of its flight time that has passed. The seconds before its start don't count.</summary>
    private readonly Fixed GetProgress()
    {
        var seconds = MaxLifeTime > 0 && Bounces == 0 ? MaxLifeTime
            : Speed == 0 ? 0
            : FixedVector3.Distance(InitialPosition, Destination) / Speed;
        return seconds > 0 ? Fixed.Clamp01((LifeTime - TravelStartDelay) / seconds) : 0;
    }

    /// <summary>Where the projectile is after this share of its flight time: on the line to its destination, as far as <c>TravelEase</c> says, and lifted by the
    /// arc of the current hop.</summary>
    private readonly FixedVector3 PlaceAt(Fixed progress)
    {
        var eased = TravelEase switch
        {
            TravelEase.EaseIn => progress * progress,
            TravelEase.EaseOut => (2 - progress) * progress,
            TravelEase.EaseInOut => progress * progress * (3 - (2 * progress)),
            _ => progress,
        };
        var place = FixedVector3.Lerp(InitialPosition, Destination, eased);
        place.Y = Fixed.Lerp(InitialPosition.Y, Destination.Y, progress) + GetArc(progress);
        return place;
    }

    private readonly Fixed GetArc(Fixed progress)
    {
        if (UpwardFactor == 0) return 0;
        var hops = Math.Max(1, Bounces);
        var way = FPMathExtensions.Pow(progress, 1 + HorizontalVelocityLossPerBounce) * hops;
        var hop = Math.Min(way.ToInt() + 1, hops);
        var lowering = FPMathExtensions.Pow(2, FPMathExtensions.Pow(hop, VerticalVelocityLossPerBounce) - 1);
        return Fixed.Abs(FixedMath.Sin(Fixed.Pi * way)) * UpwardFactor / lowering;
    }
}
