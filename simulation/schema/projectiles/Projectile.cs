namespace Draskel.Simulation;

/// <summary>Something that flies and hits: a bullet, a grenade, an orb. It has its own copy of all numbers, since its weapon may be gone before it lands.</summary>
[Component]
public partial struct Projectile
{
    public Element DamageOverTimeElement;
    public Element Element;
    public ElementColor ElementColor;
    public Heaviness Heaviness;
    public int Bounces;                             // hops on the way to a destination
    [Allowed(0, 10000)] public int Damage;
    public int DamageOverTimeDuration;              // seconds
    public int DamageOverTimeValuePerSecond;
    public int HitCount;
    public int LastHitFrameNumber;                  // a tick of `frame.Clock`
    [Allowed(0, 9999)] public int MaxPiercesCount;                     // targets that it goes through
    [Most(100)] public int SubEntityCount;
    public LayerMask ObstaclesLayerMask;
    public LayerMask TargetsLayerMask;
    public ProjectileTravelType ProjectileTravelType;
    public Bool32 ApplyDamageOverTime;
    public Bool32 CanHitSameEntityMultipleTimes;
    public Bool32 ComeBackToEmitter;
    public Bool32 DestroySubEntitiesOnHit;          // sets off its emitter's damage areas on its way
    public Bool32 DoNotLookAtTravelDirection;
    public Bool32 IgnoreDamageOnHit;
    public Bool32 IsInitialized;
    public Bool32 IsSecondary;                      // for display only
    public Bool32 IsStuck;
    public Bool32 OneAtOncePerEmitter;
    public Bool32 Ricochet;                         // turns to another target after a hit
    public Bool32 ShallExpireOnDestinationReached;
    public Bool32 ShallExpireWithLifeTime;
    public Bool32 ShallExpireWithTraveledDistance;
    public Bool32 ShallPierceOnKill;                // goes through targets that it kills
    public Bool32 SpawnSubEntityOnGround;
    public Bool32 StickOnHit;
    public Bool32 SubEntityInheritDamage;
    public Bool32 SubEntityInheritRadius;
    public HeapList<EntityHandle> HitEntities;
    public TravelEase TravelEase;
    public AssetRefProjectileConfig Config;
    public EntityHandle Emitter;
    public EntityHandle EntityRef;
    public EntityHandle TargetEntity;
    [Allowed(-1000, 1000)] public Fixed Acceleration;
    [Allowed(0, 100, IsPercent = true)] public Fixed CriticalHitChances;                // percent
    public Fixed CriticalHitDamageMultiplier;
    public Fixed CurrentTravelDistanceRandomness;   // drawn once
    public Fixed CurrentTravelSpeedRandomness;      // drawn once
    public Fixed DamageOverTimeLifeStealPercentage;
    [Allowed(From = "-1")] public Fixed HorizontalVelocityLossPerBounce;   // the higher, the shorter the later hops
    [Allowed(0, 100)] public Fixed KnockBackForce;
    public Fixed KnockDownForce;
    public Fixed KnockDownUpwardFactor;
    [WithoutRule] public Fixed LifeStealPercentage;
    public Fixed LifeTime;
    [Allowed(0, 600)] public Fixed MaxLifeTime;
    public Fixed MaxTraveledDistance;
    public Fixed MaxTraveledDistanceRandomness;
    public Fixed MinDelayBetweenHits;               // seconds, whatever was hit
    public Fixed MoveTowardTargetAngle;             // degrees off its target at which it no longer speeds up; 0: 360
    [Allowed(0, 600)] public Fixed SpeedModifierDuration;
    [Allowed(-100, 100, IsPercent = true)] public Fixed SpeedModifierPercentageValue;
    [Allowed(0, 60)] public Fixed StunDuration;
    public Fixed SubEntityAngle;                    // degrees over which they spread
    public Fixed SubEntityDamageFactor;
    public Fixed SubEntityRadiusFactor;
    public Fixed TargetsCollisionRadius;
    [Allowed(0, 1000)] public Fixed TravelSpeed;
    public Fixed TravelSpeedRandomness;
    public Fixed TravelStartDelay;                  // seconds
    public Fixed TraveledDistance;
    [Allowed(0, 100)] public Fixed UpwardFactor;                      // height of the arc
    [Allowed(From = "0")] public Fixed VerticalVelocityLossPerBounce;     // the higher, the lower the later hops
    public FixedVector3 Destination;
    public FixedVector3 InitialPosition;
    public FixedVector3 Velocity;
}

public enum ProjectileTravelType { DirectionBased, DestinationBased, AutoGuided }

public enum TravelEase { Linear, EaseIn, EaseOut, EaseInOut }

[AssetReference(typeof(ProjectileConfig))] public partial struct AssetRefProjectileConfig;

/// <summary>A projectile ends because its time is up, or because it has flown its whole way. It still exists.</summary>
[Signal] public interface ISignalOnProjectileDestroyed { void OnProjectileDestroyed(Frame frame, EntityHandle projectile); }

/// <summary>A projectile flies off. Also raised for other things that a character throws or places, such as a turret.</summary>
[Event(84)] public partial class EventProjectileSpawned { public EntityHandle ProjectileEntity; public EntityHandle Source; }

[Event(85, Silent = true)] public partial class EventProjectileReachedMaxTravelDistance;
[Event(86, Silent = true)] public partial class EventProjectileReachedMaxLifeTime;

/// <summary>A projectile hit something.</summary>
[Event(87)]
public partial class EventProjectileHit
{
    public EntityHandle Emitter;
    public EntityHandle ProjectileEntity;
    public EntityHandle OtherEntity;
    public FixedVector3 HitPoint;
}

/// <summary>A projectile ended. Not raised if it is removed because its shooter is dead or gone.</summary>
[Event(88)] public partial class EventProjectileDestroyed { public EntityHandle ProjectileEntity; }
