namespace Draskel.Simulation;

/// <summary>A place that hurts: an explosion, a fire, a cloud of poison.</summary>
[Component]
public partial struct DamageArea
{
    public Element DamageOverTimeElement;
    public Element Element;
    public ElementColor ElementColor;
    public Heaviness Heaviness;
    [Allowed(0, 10000)] public int Damage;
    [Allowed(0, 600)] public int DamageOverTimeDuration;             // seconds
    [Allowed(0, 1000)] public int DamageOverTimeValuePerSecond;
    public int OnDestroyDamage;
    public int OnSpawnDamage;
    [WithoutRule] public LayerMask ObstaclesLayerMask;
    public LayerMask TargetsLayerMask;
    public Bool32 ApplyDamageOnTriggerEnter;
    public Bool32 ApplyDamageOverTime;
    public Bool32 IsCritical;
    public Bool32 IsSecondary;                     // for display only
    public Bool32 Prewarm;                         // the first tick comes at once
    public Bool32 RequiresLineOfSight;             // shields protect; walls don't
    public Bool32 StunShallFlash;                  // also blinds
    public AssetRefDamageAreaConfig Config;
    public EntityHandle Emitter;
    public EntityHandle EntityRef;
    [Allowed(0, 360)] public Fixed Angle;                            // degrees of a cone
    [Allowed(0, 100, IsPercent = true)] public Fixed CriticalHitChances;               // percent
    [Allowed(0, 10)] public Fixed CriticalHitDamageMultiplier;
    [WithoutRule] public Fixed DamageOverTimeLifeStealPercentage;
    [Allowed(0, 600)] public Fixed DelayBetweenDamageTicks;
    [Allowed(-1, 3600)] public Fixed Duration;
    public Fixed ElapsedTimeSinceLastDamageTick;
    public Fixed EmissionPointRadius;
    [Allowed(0, 100)] public Fixed KnockBackForce;
    [Allowed(0, 100)] public Fixed KnockDownForce;
    public Fixed KnockDownUpwardFactor;
    [WithoutRule] public Fixed LifeStealPercentage;
    public Fixed LifeTime;
    [Allowed(0, 100)] public Fixed Radius;
    public Fixed RadiusVariationOverTime;          // units a second
    [Allowed(0, 600)] public Fixed SpeedModifierDuration;
    [Allowed(-100, 100, IsPercent = true)] public Fixed SpeedModifierPercentageValue;
    [Allowed(0, 60)] public Fixed StunDuration;
    public Fixed StunDurationModifierForPlayers;   // seconds more for players
    public FixedVector3 Extents;                   // of a box
}

[AssetReference(typeof(DamageAreaConfig))] public partial struct AssetRefDamageAreaConfig;

/// <summary>A damage area begins to work.</summary>
[Event(89)] public partial class EventDamageAreaSpawned { public EntityHandle DamageAreaEntity; public EntityHandle Source; }

/// <summary>A damage area hit an entity. Also raised if the hit did no damage.</summary>
[Event(90)] public partial class EventDamageAreaHit { public EntityHandle DamageAreaEntity; public EntityHandle OtherEntity; }

/// <summary>A damage area is gone.</summary>
[Event(91)] public partial class EventDamageAreaDestroyed { public EntityHandle DamageAreaEntity; }
