namespace Draskel.Simulation;

internal enum ObstacleKind { Wall, Low, House }

/// <summary>Something that stands on a map and stops walkers, seen from above: a turned box, or a circle when it has a radius.</summary>
internal sealed class Obstacle(ObstacleKind kind, FixedVector2 centre, FixedVector2 size, int yaw = 0, Fixed radius = default)
{
    private static readonly Fixed Height = Fixed.Ratio(5, 2);
    private static readonly Fixed LowHeight = Fixed.Ratio(11, 10);

    private readonly Fixed _sine = FixedMath.Sin(Fixed.Pi * yaw / 180);
    private readonly Fixed _cosine = FixedMath.Cos(Fixed.Pi * yaw / 180);

    public ObstacleKind Kind => kind;
    public FixedVector2 Centre => centre;
    public FixedVector2 Size => size;
    public bool IsRound => radius > 0;

    /// <summary>How far the farthest corner is from the centre.</summary>
    public Fixed Reach { get; } = radius > 0 ? radius : size.Length / 2;

    public static Obstacle Round(FixedVector2 centre, Fixed radius) =>
        new(ObstacleKind.Wall, centre, new(radius * 2, radius * 2), 0, radius);

    /// <summary>The obstacle's shape for the physics: a turned box, or for round obstacles a sphere at the height of muzzles and eyes.</summary>
    public StaticCollider Collider
    {
        get
        {
            var height = kind == ObstacleKind.Low ? LowHeight : Height;
            return IsRound
                ? new StaticCollider
                {
                    Type = ColliderShape.Sphere, Position = new(centre.X, 1, centre.Y), Radius = radius, Layer = Layers.Walls,
                }
                : new StaticCollider
                {
                    Position = new(centre.X, height / 2, centre.Y),
                    Rotation = yaw == 0 ? FixedQuaternion.Identity : FixedQuaternion.LookRotation(new(_sine, 0, _cosine)),
                    Extents = new(size.X / 2, height / 2, size.Y / 2),
                    Layer = kind == ObstacleKind.Low ? Layers.Props : Layers.Walls,
                };
        }
    }

    public Outline Outline(Fixed grown) => IsRound
        ? Lockstep.Outline.Around(centre, radius + grown)
        : Lockstep.Outline.Box(centre, size + new FixedVector2(grown * 2, grown * 2), yaw);

    /// <summary>How far a point is from the edge. Negative: it lies inside.</summary>
    public Fixed Distance(FixedVector2 point)
    {
        var way = point - centre;
        if (IsRound) return way.Length - radius;
        var x = Fixed.Abs(way.X * _cosine - way.Y * _sine) - size.X / 2;
        var z = Fixed.Abs(way.X * _sine + way.Y * _cosine) - size.Y / 2;
        return x > 0 && z > 0 ? new FixedVector2(x, z).Length : Fixed.Max(x, z);
    }

    /// <summary>Whether the two obstacles reach into each other by more than <c>allowed</c>.</summary>
    public bool Overlaps(Obstacle other, Fixed allowed) =>
        FixedVector2.Distance(centre, other.Centre) < Reach + other.Reach
        && ExtenderCollision.IsCollide(centre.XOY, Shape(allowed), other.Centre.XOY, other.Shape(0));

    public bool IsDrawnBy(MapDefinition.Prop prop)
    {
        if (prop.X != centre.X || prop.Z != centre.Y) return false;
        var isTurnedAlike = IsRound || (prop.Yaw - yaw) % 180 == 0;
        return isTurnedAlike && (prop.Size - size).Length < Fixed.Ratio(1, 100);
    }

    /// <summary>The obstacle's shape, smaller by <c>less</c> on every side.</summary>
    private ColliderAvoidanceGenerate Shape(Fixed less) => new()
    {
        ShapeType = IsRound ? ShapeType.Sphere : ShapeType.Box, SphereRadius = radius - less, OffsetRotation = new(0, yaw, 0),
        BoxExtents = new(size.X - (less * 2), 1, size.Y - (less * 2)),
    };
}
