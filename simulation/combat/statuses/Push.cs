namespace Draskel.Simulation;

/// Where a push over the ground ends.
internal static class Push
{
    private static readonly Fixed CastHeight = Fixed.Half;
    private static readonly Fixed GapToWalls = Fixed.Ratio(1, 4);
    private const int DeepestGround = 100;

    /// Turns the pushed one against the push and answers its goal: a little before the first wall, on the ground.
    public static FixedVector3 Begin(Frame frame, EntityHandle entity, FixedVector3 way, LayerMask obstacles)
    {
        ref var transform = ref frame.Ref<Transform3D>(entity);
        if (FixedQuaternion.TryLookRotation(-way, out var rotation)) transform.Rotation = rotation;

        var start = transform.Position + new FixedVector3(0, CastHeight, 0);
        var goal = frame.Physics.LineCast(start, start + way, obstacles, QueryOptions.All, out var wall)
            ? wall.Point - (way.Normalized * GapToWalls)
            : transform.Position + way;

        var above = goal + FixedVector3.Up;
        return frame.Physics.LineCast(above, above - new FixedVector3(0, DeepestGround, 0), obstacles, QueryOptions.All, out var ground)
            ? ground.Point
            : goal;
    }
}
