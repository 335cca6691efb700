/*
 * Finds the best target for one search. GetTarget gathers what lies in range, drops what the
 * searcher spares or can't see, and hands the rest to Choose, which weighs distance against
 * priority. CanBeChosen holds the checks on the target itself, and AimPoint gives the point to
 * which sight, angle and distance are measured. The result is only returned; storing it is up to
 * the caller.
 */
namespace Draskel.Simulation;

public partial struct TargetProvider
{
    private const int AllAround = 360;
    private const int BoxHeight = 2;

    /// <summary>The nearest target. If even that one is far away, the target with the highest priority. <c>None</c>: there is no target.</summary>
    public readonly EntityHandle GetTarget(Frame frame, EntityHandle entity, in TargetSearch search)
    {
        var origin = search.Origin;
        var sideways = search.HorizontalDistance;
        var ahead = search.VerticalDistance;
        if (search.ToleranceAngle < 0 || !MayFindAnybody(frame, entity, origin, Fixed.Max(sideways, ahead))) return EntityHandle.None;
        // One ray, as long as HorizontalDistance, replaces the search. What it hits first decides:
        // an obstacle without a Target gives None, and the checks on team, visibility and health
        // below aren't made.
        if (search.ToleranceAngle == 0)
        {
            var end = origin + (search.Direction * sideways);
            return frame.Physics.LineCast(origin, end, search.Targets | search.VisualObstacles, QueryOptions.All, out var first)
                && frame.Has<Target>(first.Entity) ? first.Entity : EntityHandle.None;
        }

        // The box keeps to the world's axes, whichever way the searcher faces.
        var hits = sideways == ahead
            ? frame.Physics.OverlapSphere(origin, sideways, search.Targets, QueryOptions.All)
            : frame.Physics.OverlapBox(
                origin, FixedQuaternion.Identity, new FixedVector3(sideways, BoxHeight, ahead), search.Targets,
                QueryOptions.All);

        var sides = new SearcherSides(frame, entity);
        var ignored = frame.Heap.List(search.IgnoredEntities);
        // Each hit adds one candidate at most, so hits.Count is room enough.
        Span<EntityHandle> candidates = stackalloc EntityHandle[hits.Count];
        var count = 0;
        foreach (ref readonly var hit in hits)
        {
            var other = hit.Entity;
            if (other == entity || !frame.Has<Target>(other) || !frame.Has<Transform3D>(other)) continue;
            if (search.OnlyConsiderHostileTargets && !sides.IsHostile(frame, other)) continue;
            if (sides.IsSpared(frame, other) || ignored.Contains(other)) continue;
            if (!CanBeChosen(frame, other, search)) continue;

            // This ray comes last, so it is cast only for those that passed all other checks.
            var isInSight = search.IgnoreLineOfSight
                || !frame.Physics.LineCast(origin, AimPoint(frame, other), search.VisualObstacles, QueryOptions.Solid, out _);
            if (isInSight) candidates[count++] = other;
        }

        return Choose(frame, origin, candidates[..count]);
    }

    /// <summary>The point of a target at which others aim.</summary>
    internal static FixedVector3 AimPoint(Frame frame, EntityHandle target) =>
        frame.Ref<Transform3D>(target).Position + frame.Ref<Target>(target).Offset;

    private readonly EntityHandle Choose(Frame frame, FixedVector3 origin, ReadOnlySpan<EntityHandle> candidates)
    {
        var nearest = EntityHandle.None;
        var least = Fixed.MaxValue;
        foreach (var candidate in candidates)
        {
            var distance = FixedVector3.Distance(AimPoint(frame, candidate), origin);
            if (distance >= least) continue;
            nearest = candidate;
            least = distance;
        }

        // The limit is a share of the provider's own Distance, even if a box was searched. With
        // Distance 10 and a threshold of 0.5, a nearest target at 4 wins at once. Without
        // candidates, None is returned before any priority is read.
        if (nearest.IsNone || least <= Distance * DistanceOverPriorityThreshold) return nearest;

        var chosen = nearest;
        var priority = frame.Ref<Target>(nearest).Priority;
        foreach (var candidate in candidates)
        {
            var own = frame.Ref<Target>(candidate).Priority;
            var distance = FixedVector3.Distance(AimPoint(frame, candidate), origin);
            // Of equal priorities the nearer wins. Say A is at 6 with priority 1, B at 8 with 3
            // and C at 7 with 3: the choice starts with A, B beats it by priority, and C beats B
            // by distance.
            var isBetter = own > priority || (own == priority && distance < least);
            if (!isBetter) continue;
            chosen = candidate;
            priority = own;
            least = distance;
        }

        return chosen;
    }

    /// <summary>False for enemies that sleep or have no character near them: they needn't search.</summary>
    private static bool MayFindAnybody(Frame frame, EntityHandle entity, FixedVector3 origin, Fixed distance) =>
        !frame.Has<Enemy>(entity) || (!frame.Ref<Enemy>(entity).IsAsleep && frame.IsAnyCharacterWithin(origin, distance));

    private static bool CanBeChosen(Frame frame, EntityHandle other, in TargetSearch search)
    {
        ref var target = ref frame.Ref<Target>(other);
        if (!target.IsActive || !target.IsVisible(frame)) return false;
        // Only exactly 360 skips the angle and checks health instead. What has no Health passes,
        // and what has less than 1 left doesn't.
        if (search.ToleranceAngle == AllAround) return !frame.TryGet(other, out Health health) || health.CurrentValue >= 1;

        // A search in one direction doesn't check the target's health.
        var way = AimPoint(frame, other) - search.Origin;
        // The limit itself is excluded: with a tolerance of 30, a target 29 degrees to the left
        // passes, and one at 30 doesn't.
        return Fixed.Abs(FixedVector3.SignedAngle(search.Direction, way, FixedVector3.Up)) < search.ToleranceAngle;
    }
}
