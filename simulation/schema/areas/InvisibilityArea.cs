namespace Draskel.Simulation;

/// <summary>A place that hides its emitter's team.</summary>
[Component]
public partial struct InvisibilityArea
{
    public short TeamId;
    private readonly short _gap;
    public InvisibilityType InvisibilityType;
    [WithoutRule] public LayerMask ObstaclesLayerMask;
    [WithoutRule] public LayerMask TargetsLayerMask;
    [WithoutRule] public Bool32 RequiresLineOfSight;
    public HeapList<EntityHandle> HiddenEntities;
    public EntityHandle Emitter;
    public EntityHandle EntityRef;
    [Allowed(-1, 3600)] public Fixed Duration;
    public Fixed LifeTime;
    [Allowed(0, 100)] public Fixed Radius;
    [WithoutRule] public FixedVector3 Extents;   // the collider counts
}

/// <summary>An invisibility area begins to work.</summary>
[Event(175)] public partial class EventInvisibilityAreaSpawned { public EntityHandle InvisibilityAreaEntity; public EntityHandle Source; }

/// <summary>A character entered an invisibility area of its own team, and is hidden.</summary>
[Event(176)]
public partial class EventEntityEnteredInvisibilityArea
{
    public EntityHandle InvisibilityAreaEntity;
    public EntityHandle OtherEntity;
}

/// <summary>A character left an invisibility area of its own team.</summary>
[Event(177)]
public partial class EventEntityExitedInvisibilityArea
{
    public EntityHandle InvisibilityAreaEntity;
    public EntityHandle OtherEntity;
}

/// <summary>An invisibility area is gone.</summary>
[Event(178)] public partial class EventInvisibilityAreaDestroyed { public EntityHandle InvisibilityAreaEntity; }
