namespace Draskel.Simulation;

internal static class Clearance
{
    private static readonly Fixed OverTheGround = Fixed.Half;
    private static readonly Fixed GapToWalls = Fixed.Ratio(1, 4);

    /// <summary>How far away an object can be put in a direction, up to <c>distance</c>, without getting into an obstacle or behind it.</summary>
    public static Fixed Towards(Frame frame, FixedVector3 from, FixedVector3 direction, Fixed distance) =>
        IsBlocked(frame, from, from + (direction * distance), Layers.Sight, out var free) ? Fixed.Max(0, free - GapToWalls) : distance;

    public static bool IsBlocked(Frame frame, FixedVector3 from, FixedVector3 to, LayerMask obstacles, out Fixed free)
    {
        var up = new FixedVector3(0, OverTheGround, 0);
        var isBlocked = frame.Physics.LineCast(from + up, to + up, obstacles, QueryOptions.Solid, out var hit);
        free = isBlocked ? FixedVector3.Distance(from + up, hit.Point) : FixedVector3.Distance(from, to);
        return isBlocked;
    }
}
