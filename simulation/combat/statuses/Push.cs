namespace Draskel.Simulation;

/// <summary>Where a push over the ground ends.</summary>
internal static class Push
{
    private static readonly Fixed CastHeight = Fixed.Half;
    private static readonly Fixed GapToWalls = Fixed.Ratio(1, 4);
    private const int DeepestGround = 100;

    /// <summary>Turns the pushed entity against the push, and returns where it will end: on the ground, a little before the first wall.</summary>
    public static FixedVector3 Begin(Frame frame, EntityHandle entity, FixedVector3 way, LayerMask obstacles)
    {
        ref var transform = ref frame.Ref<Transform3D>(entity);
        if (FixedQuaternion.TryLookRotation(-way, out var rotation)) transform.Rotation = rotation;

        // The way is measured from the ground. Otherwise, a character that is hit again while it flies could get over a wall, and out of the map.
        var feet = GroundAt(frame, transform.Position, obstacles);
        var start = feet + new FixedVector3(0, CastHeight, 0);
        var goal = frame.Physics.LineCast(start, start + way, obstacles, QueryOptions.All, out var wall)
            ? wall.Point - (way.Normalized * GapToWalls)
            : feet + way;
        return GroundAt(frame, goal, obstacles);
    }

    private static FixedVector3 GroundAt(Frame frame, FixedVector3 place, LayerMask obstacles)
    {
        var above = place + FixedVector3.Up;
        return frame.Physics.LineCast(above, above - new FixedVector3(0, DeepestGround, 0), obstacles, QueryOptions.All, out var ground)
            ? ground.Point
            : place;
    }
}
