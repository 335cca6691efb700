namespace Draskel.Simulation;

/// Where somebody looks for a target, and for whom.
public readonly struct TargetSearch
{
    public FixedVector3 Origin { get; init; }
    public FixedVector3 Direction { get; init; }

    /// To the sides and ahead. With one distance for both the search is round.
    public Fixed HorizontalDistance { get; init; }
    public Fixed VerticalDistance { get; init; }
    public Fixed Distance { init => HorizontalDistance = VerticalDistance = value; }

    /// Degrees to each side of the direction. With none at all, only the first thing straight ahead counts.
    public Fixed ToleranceAngle { get; init; }
    public LayerMask Targets { get; init; }
    public LayerMask VisualObstacles { get; init; }
    public bool IgnoreLineOfSight { get; init; }
    public bool OnlyConsiderHostileTargets { get; init; }
    public HeapList<EntityHandle> IgnoredEntities { get; init; }
}
