namespace Draskel.Simulation;

/// <summary>A place that heals its emitter's team.</summary>
[Component]
public partial struct HealingArea
{
    [Allowed(0, 10000)] public int HealingPerTick;
    public int OnSpawnHealing;
    [WithoutRule] public LayerMask ObstaclesLayerMask;
    public LayerMask TargetsLayerMask;
    public Bool32 ApplyHealingOnTriggerEnter;
    public Bool32 HealMaxHealthPercentage;   // `HealingPerTick` is a percentage of the target's greatest health
    public Bool32 Prewarm;                   // the first portion comes at once
    [WithoutRule] public Bool32 RequiresLineOfSight;
    public AssetRefHealingAreaConfig Config;
    public EntityHandle Emitter;
    public EntityHandle EntityRef;
    [Allowed(0, 360)] public Fixed Angle;                      // degrees of a cone
    [Allowed(0, 600)] public Fixed DelayBetweenHealingTicks;
    [Allowed(-1, 3600)] public Fixed Duration;
    public Fixed ElapsedTimeSinceLastHealingTick;
    public Fixed EmissionPointRadius;
    public Fixed LifeTime;
    [Allowed(0, 100)] public Fixed Radius;
    public FixedVector3 Extents;             // of a box
}

[AssetReference(typeof(HealingAreaConfig))] public partial struct AssetRefHealingAreaConfig;

/// <summary>A healing area begins to work.</summary>
[Event(62)] public partial class EventHealingAreaSpawned { public EntityHandle HealingAreaEntity; public EntityHandle Source; }

/// <summary>A healing area gives one portion to the characters that it heals, if any are inside.</summary>
[Event(63)] public partial class EventHealingAreaTick { public EntityHandle HealingAreaEntity; }

/// <summary>A healing area healed a character.</summary>
[Event(64)] public partial class EventHealingAreaHit { public EntityHandle HealingAreaEntity; public EntityHandle OtherEntity; }

/// <summary>A healing area is gone.</summary>
[Event(65)] public partial class EventHealingAreaDestroyed { public EntityHandle HealingAreaEntity; }
