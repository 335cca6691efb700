using Draskel.Lockstep;

namespace Draskel.Engine;

/// <summary>The map's static colliders as components, for code that asks what a ray has hit. Each is on a node that stands in no scene.</summary>
internal static class MapColliders
{
    private static MapAsset? _map;
    private static Collider?[] _made = [];

    public static Collider Get(Frame frame, int index)
    {
        var current = frame.MapAsset!;
        if (current != _map)
        {
            _map = current;
            _made = new Collider?[current.StaticColliders.Length];
        }
        return _made[index] ??= Make(current.StaticColliders[index]);
    }

    private static Collider Make(StaticCollider part)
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
