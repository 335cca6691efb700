using Draskel.Lockstep;

namespace Draskel.Engine;

/// <summary>The map's static colliders as components, for code that asks what a ray has hit. Each is on a node that stands in no scene.</summary>
static class MapColliders
{
    static MapAsset? map;
    static Collider?[] made = [];

    public static Collider Get(Frame frame, int index)
    {
        var current = frame.MapAsset!;
        if (current != map)
        {
            map = current;
            made = new Collider?[current.StaticColliders.Length];
        }
        return made[index] ??= Make(current.StaticColliders[index]);
    }

    static Collider Make(StaticCollider part)
    {
        var collider = new Collider
        {
            Shape = part.Type == ColliderShape.Sphere ? Shape.Sphere : Shape.Box,
            Size = part.Extents.ToVector() * 2, Radius = part.Radius.ToFloat(), Trigger = part.IsTrigger,
        };
        new Node("Map collider")
        {
            LocalPosition = part.Position.ToVector(), LocalRotation = part.Rotation.ToRotation(), Layer = part.Layer,
        }
            .Add(collider);
        return collider;
    }
}
