namespace Draskel.Simulation;

/// <summary>A place that makes everybody inside faster or slower, except its emitter's team.</summary>
[Component]
public partial struct SpeedModifierArea
{
    public short TeamId;
    private readonly short _gap;
    [WithoutRule] public LayerMask ObstaclesLayerMask;
    [WithoutRule] public LayerMask TargetsLayerMask;
    [WithoutRule] public Bool32 RequiresLineOfSight;
    public HeapList<EntityHandle> ImpactedEntities;
    public EntityHandle Emitter;
    public EntityHandle EntityRef;
    private readonly int _gap2;
    [Allowed(-1, 3600)] public Fixed Duration;                 // -1: for ever
    public Fixed FlatModifierValue;
    public Fixed LifeTime;
    [Allowed(-100, 1000, IsPercent = true)] public Fixed PercentModifierValue;
    [WithoutRule] public Fixed Radius;     // the collider counts
    [WithoutRule] public FixedVector3 Extents;
}

/// <summary>A speed area begins to work.</summary>
[Event(30)] public partial class EventSpeedModifierAreaSpawned { public EntityHandle SpeedModifierAreaEntity; public EntityHandle Source; }

/// <summary>An entity that the area affects entered it.</summary>
[Event(31)]
public partial class EventEntityEnteredSpeedModifierArea
{
    public EntityHandle SpeedModifierAreaEntity;
    public EntityHandle OtherEntity;
}

/// <summary>An entity that the area affects left it.</summary>
[Event(32)]
public partial class EventEntityExitedSpeedModifierArea
{
    public EntityHandle SpeedModifierAreaEntity;
    public EntityHandle OtherEntity;
}

/// <summary>A speed area is gone.</summary>
[Event(33)] public partial class EventSpeedModifierAreaDestroyed { public EntityHandle SpeedModifierAreaEntity; }
