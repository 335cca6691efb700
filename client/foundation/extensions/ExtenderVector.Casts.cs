using Chance = Draskel.Engine.ClientRandom;

namespace Draskel.Client;

// Cones and arcs through the drawn scene.
public static partial class ExtenderVector
{
    private const float RingGap = .5f, RingNoise = .1f;

    /// <summary>All colliders in a cone. <c>angle</c>: from the cone's middle to its edge, in degrees. Colliders within <c>emissionPointRadius</c> of the
    /// origin count in every direction.</summary>
    public static List<Collider> ConeCastAll(
        Node origin, float radius, Vector3 direction, float angle, int layerMask, float emissionPointRadius = 0) =>
    [
        .. SceneRays.Overlap(origin.Position, radius, layerMask).Where(collider => origin.DirectionTo(collider.Node).XZ() is var way
            && (Between(direction.XZ(), way) < angle || way.Length() <= emissionPointRadius)),
    ];

    /// <summary>Points that fill a cone, on rings that are half a unit apart. <c>angleTick</c>: how many degrees lie between two points on a ring of radius 1.
    /// Larger rings have more points.</summary>
    public static List<Vector3> ListPosCone(Vector3 origin, float radius, Vector3 direction, float angle, float angleTick, bool addRandom)
    {
        ArgumentOutOfRangeException.ThrowIfNegativeOrZero(angleTick);
        List<Vector3> points = [];
        for (var ring = RingGap; ring < radius; ring += RingGap)
            for (var degrees = 0f; degrees < 360; degrees += angleTick / ring)
            {
                var noise = addRandom ? new Vector2(Chance.Next(-RingNoise, RingNoise), Chance.Next(-RingNoise, RingNoise)) : default;
                var way = DegreeToVector2(degrees) * (new Vector2(ring) + noise);
                if (Between(direction.XZ(), way) < angle) points.Add(origin + way.XOY());
            }
        return points;
    }

    /// <summary>The angle in degrees. 0 if one of the two has no length.</summary>
    private static float Between(Vector2 one, Vector2 other) =>
        float.RadiansToDegrees(MathF.Atan2(MathF.Abs(one.X * other.Y - one.Y * other.X), Vector2.Dot(one, other) + 0f));

    /// <summary>The path of a thrown object.</summary>
    public static class ArcCast
    {
        public const float DefaultReach = 10, DefaultExtendedFlightTime = .25f;
        public const int DefaultSegments = 50;

        private const float ShortestFlight = 2;

        private static readonly Vector3 UsualGravity = new(0, -9.81f, 0);

        /// <summary>Clamped: the result always lies between <c>destMin</c> and <c>destMax</c>.</summary>
        public static float Remap(float sourceValue, float sourceMin, float sourceMax, float destMin, float destMax) =>
            sourceMin == sourceMax
                ? destMin
                : destMin + (destMax - destMin) * Math.Clamp((sourceValue - sourceMin) / (sourceMax - sourceMin), 0, 1);

        public static float CalculateAirTime(Vector3 direction, float reach, Vector3 gravityOverride, float extendedFlightTime)
        {
            var sine = direction.SetMagnitude(1).XY().Length();
            return Math.Max(ShortestFlight, (Math.Max(extendedFlightTime, 0) + 1) * 2 * reach / gravityOverride.Length() * sine);
        }

        public static Vector3 PlotProjectileTrajectory(Vector3 startPos, Vector3 initialVel, float time, Vector3 gravity) =>
            startPos + initialVel * time + gravity * (time * time / 2);

        public static List<Vector3> Cast(
            Vector3 startPos, Vector3 direction, out Hit? hit, float reach = DefaultReach,
            float extendedFlightTime = DefaultExtendedFlightTime, int segments = DefaultSegments,
            int layerMask = SceneRays.UsualMask, Vector3? gravityOverride = null) =>
            CastArc(layerMask, out hit, segments, startPos, direction, reach, gravityOverride ?? UsualGravity, extendedFlightTime);

        /// <summary>Points of the path up to its first hit. The last one lies behind the surface that was hit.</summary>
        public static List<Vector3> CastArc(
            int layerMask, out Hit? hit, int segments, Vector3 startPos, Vector3 direction, float reach, Vector3 gravityOverride,
            float extendedFlightTime)
        {
            hit = null;
            var airTime = CalculateAirTime(direction, reach, gravityOverride, extendedFlightTime);
            var points = new List<Vector3>();
            var last = startPos;
            for (var i = 0; i < segments && hit == null; i++)
            {
                var next = PlotProjectileTrajectory(startPos, direction * reach, airTime * i / segments, gravityOverride);
                points.Add(next);
                if (SceneRays.Cast(last, next - last, Vector3.Distance(last, next), out var met, layerMask)) hit = met;
                last = next;
            }
            return points;
        }
    }
}
