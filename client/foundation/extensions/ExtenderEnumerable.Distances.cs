/*
 * Tests a vector's length, or the gap between two points, against a limit by squaring the limit.
 * Each two-point overload subtracts its points and hands the difference to the one-vector overload
 * of the same name, so a change to a comparison belongs there. The groups differ in direction and
 * in whether equality counts.
 */
namespace Draskel.Client;

// Compares distances without taking square roots.
public static partial class ExtenderEnumerable
{
    /// <summary>
    /// Strict: (3, 4, 0) has the squared length 25, so it fails for distance 5. Squaring drops the
    /// sign, so -5 acts like 5.
    /// </summary>
    public static bool DistanceLesserThan(this Vector3 v, float distance) => v.LengthSquared() < distance * distance;
    public static bool DistanceLesserThan(this Vector2 v, float distance) => v.LengthSquared() < distance * distance;
    public static bool DistanceLesserThan(this Vector3 a, Vector3 b, float distance) => (a - b).DistanceLesserThan(distance);
    public static bool DistanceLesserThan(this Vector2 a, Vector2 b, float distance) => (a - b).DistanceLesserThan(distance);

    /// <summary>
    /// Equality counts here: length 5 passes for distance 5.
    /// </summary>
    public static bool DistanceLesserEqualThan(this Vector3 v, float distance) => v.LengthSquared() <= distance * distance;
    public static bool DistanceLesserEqualThan(this Vector2 v, float distance) => v.LengthSquared() <= distance * distance;
    public static bool DistanceLesserEqualThan(this Vector3 a, Vector3 b, float distance) => (a - b).DistanceLesserEqualThan(distance);
    public static bool DistanceLesserEqualThan(this Vector2 a, Vector2 b, float distance) => (a - b).DistanceLesserEqualThan(distance);

    /// <summary>
    /// Not a plain negation of DistanceLesserEqualThan: if a component is NaN, both return false.
    /// </summary>
    public static bool DistanceGreaterThan(this Vector3 v, float distance) => v.LengthSquared() > distance * distance;
    public static bool DistanceGreaterThan(this Vector2 v, float distance) => v.LengthSquared() > distance * distance;
    public static bool DistanceGreaterThan(this Vector3 a, Vector3 b, float distance) => (a - b).DistanceGreaterThan(distance);
    public static bool DistanceGreaterThan(this Vector2 a, Vector2 b, float distance) => (a - b).DistanceGreaterThan(distance);

    public static bool DistanceGreaterEqualThan(this Vector3 v, float distance) => v.LengthSquared() >= distance * distance;
    public static bool DistanceGreaterEqualThan(this Vector2 v, float distance) => v.LengthSquared() >= distance * distance;
    public static bool DistanceGreaterEqualThan(this Vector3 a, Vector3 b, float distance) => (a - b).DistanceGreaterEqualThan(distance);
    public static bool DistanceGreaterEqualThan(this Vector2 a, Vector2 b, float distance) => (a - b).DistanceGreaterEqualThan(distance);
}
