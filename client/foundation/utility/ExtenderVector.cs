namespace Draskel.Client;

/// Places and directions. The ground is x and z.
public static class ExtenderVector
{
    const float Nothing = 1e-5f;

    public static Vector3 SetX(this Vector3 v, float value) => v with { X = value };
    public static Vector3 SetY(this Vector3 v, float value) => v with { Y = value };
    public static Vector3 SetZ(this Vector3 v, float value) => v with { Z = value };
    public static Vector2 SetX(this Vector2 v, float value) => v with { X = value };
    public static Vector2 SetY(this Vector2 v, float value) => v with { Y = value };

    /// Onto the ground.
    public static Vector3 XOY(this Vector2 v) => new(v.X, 0, v.Y);
    public static Vector2 XZ(this Vector3 v) => new(v.X, v.Z);
    public static Vector2 XY(this Vector3 v) => new(v.X, v.Y);
    public static Vector2 Flipped(this Vector2 v) => new(v.Y, v.X);

    public static Vector3 DirectionTo(this Vector3 source, Vector3 target) => target - source;
    public static Vector3 DirectionTo(this Node source, Node target) => target.Position - source.Position;
    public static Vector2 DirectionTo(this Vector2 source, Vector2 target) => target - source;

    /// What is too short to have a direction stays nothing.
    public static Vector3 SetMagnitude(this Vector3 v, float magnitude) => v.Length() > Nothing ? Vector3.Normalize(v) * magnitude : Vector3.Zero;
    public static Vector2 SetMagnitude(this Vector2 v, float magnitude) => v.Length() > Nothing ? Vector2.Normalize(v) * magnitude : Vector2.Zero;

    /// Degrees from ahead to the right, below 360.
    public static float ToAngle(this Vector3 v) => v.XZ().ToAngle();
    public static float ToAngle(this Vector2 v) => MathF.Atan2(v.X, v.Y) * 57.29578f + (v.X < 0 ? 360 : 0);

    /// Degrees from the right to ahead, as in geometry: not the way back from ToAngle.
    public static Vector2 DegreeToVector2(float degree) => new(MathF.Cos(float.DegreesToRadians(degree)), MathF.Sin(float.DegreesToRadians(degree)));
    public static Vector3 DegreeToVector3(float degree) => DegreeToVector2(degree).XOY();

    public static void LookAtIgnoreY(this Node node, Vector3 target)
    {
        var way = (target - node.Position).XZ();
        if (way.Length() > Nothing) node.Euler = new(0, way.ToAngle(), 0);
    }

    public static int GetHierarchyLevel(this Node node)
    {
        var level = 0;
        for (var above = node.Parent; above != null; above = above.Parent) level++;
        return level;
    }

    /// None when they share none.
    public static Node? FindCommonAncestor(Node a, Node b)
    {
        for (var first = a; first != null; first = first.Parent)
            for (var second = b; second != null; second = second.Parent)
                if (first == second) return first;
        return null;
    }

    /// Where a thing is, as its new parent's children count.
    public static Vector3 ConvertLocalPosition(Node fromObject, Node toObject) => toObject.Parent!.ToLocal(fromObject.Position);

    /// The way of a thing that is thrown.
    public static class ArcCast
    {
        public const float DEFAULT_REACH = 10, DEFAULT_EXTENDED_FLIGHT_TIME = .25f;
        public const int DEFAULT_SEGMENTS = 50;

        const float ShortestFlight = 2;

        /// Stays between the ends.
        public static float Remap(float sourceValue, float sourceMin, float sourceMax, float destMin, float destMax) => sourceMin == sourceMax
            ? destMin
            : destMin + (destMax - destMin) * Math.Clamp((sourceValue - sourceMin) / (sourceMax - sourceMin), 0, 1);

        public static float CalculateAirTime(Vector3 direction, float reach, float gravity, float extendedFlightTime)
        {
            var angle = direction == Vector3.Zero ? 0 : MathF.Acos(Math.Clamp(Vector3.Normalize(direction).Z, -1, 1));
            return Math.Max(ShortestFlight, (Math.Max(extendedFlightTime, 0) + 1) * 2 * reach / Math.Abs(gravity) * MathF.Sin(angle));
        }

        public static Vector3 PlotProjectileTrajectory(Vector3 startPos, Vector3 initialVel, float time, Vector3 gravity) =>
            startPos + initialVel * time + gravity * (time * time / 2);

        /// Points of the way, until it meets a wall: the last one is behind it.
        public static List<Vector3> Cast(
            Vector3 startPos, Vector3 direction, Func<Vector3, Vector3, bool> hits, float reach = DEFAULT_REACH,
            float extendedFlightTime = DEFAULT_EXTENDED_FLIGHT_TIME, int segments = DEFAULT_SEGMENTS, float gravity = -9.81f)
        {
            var (air, points) = (CalculateAirTime(direction, reach, gravity, extendedFlightTime), new List<Vector3>());
            for (var (i, last) = (0, startPos); i < segments; i++)
            {
                var next = PlotProjectileTrajectory(startPos, direction * reach, air * i / segments, new(0, gravity, 0));
                points.Add(next);
                if (hits(last, next)) break;
                last = next;
            }
            return points;
        }
    }
}

public static class ExtenderColor
{
    public static Color WithOpacity(this Color color, float opacity) => color with { A = (byte)MathF.Round(Math.Clamp(opacity, 0, 1) * 255) };
    public static Color SetR(this Color color, byte value) => color with { R = value };
    public static Color SetG(this Color color, byte value) => color with { G = value };
    public static Color SetB(this Color color, byte value) => color with { B = value };
    public static Color SetA(this Color color, byte value) => color with { A = value };

    /// How bright it seems, from 0 to 1.
    public static float Luminance(this Color color) => (.375f * color.R + .5f * color.G + .125f * color.B) / 255;
}
