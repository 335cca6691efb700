namespace Draskel.Simulation;

/// <summary>Looks for something to aim at, for players, bots, enemies and devices alike.</summary>
[Component]
public partial struct TargetProvider
{
    public LayerMask TargetsLayerMask;
    public LayerMask VisualObstaclesLayerMask;
    public Bool32 CanLoseTarget;                  // a far target is dropped when the next search finds none
    public Bool32 IgnoreLineOfSight;
    public Bool32 IsActive;
    public Bool32 IsSent;                         // was sent to its target: keeps it, however far away, until a search finds one
    public Bool32 OnlyConsiderHostileTargets;
    public Bool32 SplitHorizontalAndVerticalDistance;
    public EntityHandle TargetEntity;
    [Allowed(0, 60)] public Fixed DelayBetweenTargetChecks;        // seconds
    [Allowed(0, 1000)] public Fixed Distance;
    public Fixed DistanceOverPriorityThreshold;   // part of the distance within which the nearest target beats the most important one
    [Allowed(0, 1000)] public Fixed LoseTargetDistance;              // nearer targets are kept, also behind walls
    public Fixed TimeSinceLastTargetCheck;
    public Fixed TimeUntilActive;                 // seconds
    [Allowed(0, 360)] public Fixed ToleranceAngle;                  // degrees; 360: all around, 0: a single ray
    public FixedVector2 SplitDistance;            // along X and along Z, instead of `Distance`
    public FixedVector3 OriginOffset;             // from the entity to its eyes
}

/// <summary>An entity (<c>source</c>) aims at another target now, or at none.</summary>
[Signal] public interface ISignalOnTargetChanged { void OnTargetChanged(Frame frame, EntityHandle source, EntityHandle newTarget); }

/// <summary>An entity (<c>Source</c>) aims at another target now, or at none.</summary>
[Event(83)] public partial class EventTargetChanged { public EntityHandle Source; public EntityHandle NewTarget; }
