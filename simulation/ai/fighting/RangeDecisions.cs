/*
 * Tests that compare distances with limits, so that an agent can choose between attacking, closing
 * in, backing off and giving up. TargetRangeCondition finds the target, measures the distance once
 * and hands it to IsTrue, where a subclass only compares. The weapon tests take their limit from
 * TryGetReach. The conditions at the end derive from Condition directly, because they measure
 * something else, such as the way to the spawn point.
 */
namespace Draskel.Simulation;

/// <summary>A condition on the distance to the target. False without a target.</summary>
public abstract class TargetRangeCondition : Condition
{
    /// <summary>
    /// IsTrue runs only if there is a target. So a "within" test and an "out of" test can both be
    /// false.
    /// </summary>
    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context) =>
        frame.TryGetTarget(entity, out var own, out var target) && IsTrue(frame, entity, FixedVector3.Distance(own, target), context);

    protected abstract bool IsTrue(Frame frame, EntityHandle entity, Fixed distance, in AgentContext context);

    /// <summary>How far the weapon in the agent's hands reaches. False with empty hands.</summary>
    protected static bool TryGetReach(Frame frame, EntityHandle entity, out Fixed reach)
    {
        var has = frame.TryGetWeapon(entity, out var weapon);
        // Without a weapon the reach is 0, but callers go by the returned value, not by this 0.
        reach = has ? weapon!.Reach : 0;
        return has;
    }
}

public sealed class IsTargetWithinAttackRangeBounds : TargetRangeCondition
{
    [Allowed(0, 1000, IsRange = true)] public Param<FixedVector2> AttackRangeBounds;
    /// <summary>
    /// Taken off at both ends: a positive margin narrows the range, a negative one widens it.
    /// </summary>
    [Allowed(-100, 100)] public Param<Fixed> Margin;

    protected override bool IsTrue(Frame frame, EntityHandle entity, Fixed distance, in AgentContext context)
    {
        var bounds = AttackRangeBounds.Resolve(context);
        var margin = Margin.Resolve(context);
        // Bounds of 4 to 10 with a margin of 1 accept 5 to 9, ends included. A margin of 4 would
        // leave 8 to 6, which no distance meets.
        return distance >= bounds.X + margin && distance <= bounds.Y - margin;
    }
}

public sealed class IsTargetUnderAttackRangeBounds : TargetRangeCondition
{
    [Allowed(0, 1000, IsRange = true)] public Param<FixedVector2> AttackRange;
    [Allowed(-100, 100)] public Param<Fixed> Margin;

    /// <summary>
    /// The margin moves this limit away from the range: bounds of 4 to 10 with a margin of 1 give
    /// true below 3. From 3 up to 5, neither this test nor the "within" test with the same values
    /// holds, so an agent doesn't flicker between two states at the edge.
    /// </summary>
    protected override bool IsTrue(Frame frame, EntityHandle entity, Fixed distance, in AgentContext context) =>
        distance < AttackRange.Resolve(context).X - Margin.Resolve(context);
}

public sealed class IsTargetOutOfAttackRangeBounds : TargetRangeCondition
{
    [Allowed(0, 1000, IsRange = true)] public Param<FixedVector2> AttackRange;
    [Allowed(-100, 100)] public Param<Fixed> Margin;

    /// <summary>
    /// The same gap at the far end: with an upper bound of 10 and a margin of 1, true only beyond
    /// 11, while "within" ends at 9.
    /// </summary>
    protected override bool IsTrue(Frame frame, EntityHandle entity, Fixed distance, in AgentContext context) =>
        distance > AttackRange.Resolve(context).Y + Margin.Resolve(context);
}

public sealed class IsTargetWithinWeaponAttackRangeBounds : TargetRangeCondition
{
    [Allowed(-100, 100)] public Param<Fixed> Margin;

    /// <summary>
    /// A reach of 8 with a margin of 1 accepts up to 7. Always false with empty hands.
    /// </summary>
    protected override bool IsTrue(Frame frame, EntityHandle entity, Fixed distance, in AgentContext context) =>
        TryGetReach(frame, entity, out var reach) && distance <= reach - Margin.Resolve(context);
}

public sealed class IsTargetUnderWeaponAttackMinRange : TargetRangeCondition
{
    /// <summary><c>MinRangeFactor</c>: the weapon is of no use against targets nearer than this fraction of its reach.</summary>
    [Allowed(0, 1)] public Param<Fixed> MinRangeFactor;
    [Allowed(-100, 100)] public Param<Fixed> Margin;

    /// <summary>
    /// A reach of 8, a factor of 0.25 and a margin of 1 give a limit of 8 * 0.25 - 1 = 1. A
    /// positive margin thus makes the test stricter.
    /// </summary>
    protected override bool IsTrue(Frame frame, EntityHandle entity, Fixed distance, in AgentContext context) =>
        TryGetReach(frame, entity, out var reach) && distance <= (MinRangeFactor.Resolve(context) * reach) - Margin.Resolve(context);
}

/// <summary>Whether the target is beyond the reach of the agent's weapon. Always true for an agent without a weapon.</summary>
public sealed class IsTargetOutOfWeaponAttackRangeBounds : TargetRangeCondition
{
    /// <summary>
    /// Empty hands are checked before the target, so an unarmed agent gets true even without one.
    /// An armed agent without a target gets false from the base.
    /// </summary>
    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context) =>
        !TryGetReach(frame, entity, out _) || base.Test(frame, entity, ref context);

    /// <summary>
    /// A target exactly at the weapon's reach still counts as within it.
    /// </summary>
    protected override bool IsTrue(Frame frame, EntityHandle entity, Fixed distance, in AgentContext context) =>
        TryGetReach(frame, entity, out var reach) && distance > reach;
}

/// <summary>
/// Measures from the agent to its target; IsTargetOutOfChasingAroundSpawnMaxRange measures from the
/// spawn point instead.
/// </summary>
public sealed class IsTargetOutOfChasingMaxRange : TargetRangeCondition
{
    [Allowed(0, 1000)] public Param<Fixed> ChasingMaxRange;

    protected override bool IsTrue(Frame frame, EntityHandle entity, Fixed distance, in AgentContext context) =>
        distance > ChasingMaxRange.Resolve(context);
}

public sealed class IsTargetUnderRange : TargetRangeCondition
{
    [Allowed(0, 1000)] public Param<Fixed> Range;

    protected override bool IsTrue(Frame frame, EntityHandle entity, Fixed distance, in AgentContext context) =>
        distance <= Range.Resolve(context);
}

/// <summary>The enemy has followed its target too far from its spawn point.</summary>
public sealed class IsTargetOutOfChasingAroundSpawnMaxRange : Condition
{
    [Allowed(0, 1000)] public Param<Fixed> ChasingMaxRange;

    /// <summary>
    /// The target only has to exist. What is measured is the enemy's own distance from its spawn
    /// point, not the target's.
    /// </summary>
    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context) =>
        !frame.TargetOf(entity).IsNone && frame.Has<Enemy>(entity) && frame.TryGet(entity, out Transform3D here)
        && !Targeting.IsWithin(here.Position, frame.Ref<Enemy>(entity).SpawnPoint, ChasingMaxRange.Resolve(context));
}

/// <summary>The target is near enough both along X, to the sides of the screen, and along Z, up and down the screen.</summary>
public sealed class IsTargetUnderSplitRange : Condition
{
    [Allowed(0, 1000)] public Param<Fixed> HorizontalRange, VerticalRange;

    /// <summary>
    /// The area is a box, not a circle, and height is ignored. With ranges of 6 and 3, a target 5
    /// aside and 2 up passes, one 5 aside and 4 up doesn't.
    /// </summary>
    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context) =>
        frame.TryGetTarget(entity, out var own, out var target)
        && Fixed.Abs(target.X - own.X) <= HorizontalRange.Resolve(context)
        && Fixed.Abs(target.Z - own.Z) <= VerticalRange.Resolve(context);
}

public sealed class IsAtSpawnPoint : Condition
{
    /// <summary>The square of the distance within which an enemy counts as being at its spawn point.</summary>
    public Fixed Threshold;

    /// <summary>
    /// Comparing squares saves a root: a threshold of 4 is met up to a distance of 2. Height
    /// doesn't count.
    /// </summary>
    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context) =>
        frame.Has<Enemy>(entity) && frame.TryGet(entity, out Transform3D here)
        && (frame.Ref<Enemy>(entity).SpawnPoint - here.Position).XOZ.SqrLength <= Threshold;
}

public sealed class IsNearAnEnemy : Condition
{
    [Allowed(0, 1000)] public Param<Fixed> DetectionRange;

    /// <summary>
    /// The agent itself is left out, since an enemy would otherwise find itself at distance 0. No
    /// target is needed.
    /// </summary>
    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context) =>
        !Nearest.Find<Enemy>(frame, entity, DetectionRange.Resolve(context), static (_, other, self) => other != self).IsNone;
}
