namespace Draskel.Simulation;

/// A place that makes all who are inside faster or slower, but for its emitter's team.
[Component]
public partial struct SpeedModifierArea
{
    public short TeamID;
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

/// A speed area begins to work.
[Event(30)] public partial class EventSpeedModifierAreaSpawned { public EntityHandle SpeedModifierAreaEntity; public EntityHandle Source; }

/// An entity that the area affects entered it.
[Event(31)]
public partial class EventEntityEnteredSpeedModifierArea
{
    public EntityHandle SpeedModifierAreaEntity;
    public EntityHandle OtherEntity;
}

/// An entity that the area affects left it.
[Event(32)]
public partial class EventEntityExitedSpeedModifierArea
{
    public EntityHandle SpeedModifierAreaEntity;
    public EntityHandle OtherEntity;
}

/// A speed area is gone.
[Event(33)] public partial class EventSpeedModifierAreaDestroyed { public EntityHandle SpeedModifierAreaEntity; }
