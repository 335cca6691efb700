/*
 * Gives Dash a start method that does nothing, and TargetProvider a GetTarget that ignores its
 * arguments and returns default; TargetSystem searches through the overload that takes a
 * TargetSearch.
 */
namespace Draskel.Simulation;

public partial struct Dash
{
    public void TryStartDash(Frame frame, EntityHandle entity, FixedVector3 direction) { }
}

public partial struct TargetProvider
{
    public readonly EntityHandle GetTarget(
        Frame frame, EntityHandle entity, FixedVector3 origin, FixedVector3 direction, Fixed distance, Fixed toleranceAngle,
        LayerMask targetsLayerMask, LayerMask visualObstaclesLayerMask, bool ignoreLineOfSight, bool onlyConsiderHostileTargets,
        HeapList<EntityHandle> ignoredEntities = default) => default;
}
