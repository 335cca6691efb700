using System.Numerics;
using Draskel.Lockstep;

namespace Draskel.Engine;

/// <summary><c>Collider</c>: null for the ground.</summary>
public readonly record struct Hit(Vector3 Point, Vector3 Normal, float Distance, Collider? Collider, int Layer);

/// <summary>Finds what a ray hits: things that stand still on the map, as the raid has it at this moment, or the ground at height 0. Without a session, a ray
/// hits nothing.</summary>
public static class SceneRays
{
    /// <summary>All layers except for <c>IgnoreRaycast</c>.</summary>
    public const int UsualMask = ~(1 << Layers.IgnoreRaycast);

    public static bool Cast(Vector3 from, Vector3 direction, float length, out Hit hit, int mask = UsualMask)
    {
        hit = default;
        if (Sessions.Game is not { } game || length <= 0 || direction == default) return false;
        var way = Vector3.Normalize(direction) * length;
        var crossesGround = way.Y < 0 && from.Y >= 0 && from.Y <= -way.Y;
        var hitsGround = crossesGround && (mask & 1 << Layers.Floor) != 0;
        if (hitsGround)
        {
            var part = from.Y / -way.Y;
            hit = new((from + way * part) with { Y = 0 }, Vector3.UnitY, length * part, null, Layers.Floor);
        }

        var frame = game.Predicted;
        if (!frame.Physics.LineCast(from.ToFixed(), (from + way).ToFixed(), new(mask), QueryOptions.Statics, out var met))
            return hitsGround;
        var point = met.Point.ToVector();
        var distance = Vector3.Distance(from, point);
        if (hitsGround && hit.Distance <= distance) return true;
        var collider = MapColliders.Get(frame, met.StaticColliderIndex);
        hit = new(point, met.Normal.ToVector(), distance, collider, collider.Node.Layer);
        return true;
    }

    /// <summary>All colliders that the sphere touches, nearest first. The ground isn't among them.</summary>
    public static Collider[] Overlap(Vector3 centre, float radius, int mask = UsualMask)
    {
        if (Sessions.Game is not { } game) return [];
        var hits = game.Predicted.Physics.OverlapSphere(centre.ToFixed(), radius.ToFixed(), new(mask), QueryOptions.Statics);
        var found = new Collider[hits.Count];
        for (var i = 0; i < found.Length; i++) found[i] = MapColliders.Get(game.Predicted, hits[i].StaticColliderIndex);
        return found;
    }
}
