using System.Numerics;

namespace Draskel.Engine;

public readonly record struct Hit(Vector3 Point, Vector3 Normal, float Distance, Collider? Collider, int Layer);

/// Rays through what stands still on the map, and the ground. Without a session they hit nothing.
public static class SceneRays
{
    /// Leaves out layer 2.
    public const int UsualMask = -5;

    public static bool Cast(Vector3 from, Vector3 direction, float length, out Hit hit, int mask = UsualMask)
    {
        hit = default;
        return false;
    }

    public static Collider[] Overlap(Vector3 centre, float radius, int mask = UsualMask) => [];
}

/// Stands still until it explodes; then it falls, bounces once on the ground and touches nothing else.
public class Debris : Component
{
    public void Explode(float force, Vector3 from, float radius, float upward) { }
}
