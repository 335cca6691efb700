namespace Draskel.Simulation;

/// <summary>Where an entity looks for a target, and for which kinds.</summary>
public readonly struct TargetSearch
{
    public FixedVector3 Origin { get; init; }
    public FixedVector3 Direction { get; init; }

    /// <summary>How far to look along X and along Z. With the same distance for both the search is round.</summary>
    public Fixed HorizontalDistance { get; init; }
    public Fixed VerticalDistance { get; init; }
    public Fixed Distance { init => HorizontalDistance = VerticalDistance = value; }

    /// <summary>How many degrees to the left and right of <c>Direction</c> a target may be. 0: only the first thing straight ahead counts.</summary>
    public Fixed ToleranceAngle { get; init; }
    public LayerMask Targets { get; init; }
    public LayerMask VisualObstacles { get; init; }
    public bool IgnoreLineOfSight { get; init; }
    public bool OnlyConsiderHostileTargets { get; init; }
    public HeapList<EntityHandle> IgnoredEntities { get; init; }
}
