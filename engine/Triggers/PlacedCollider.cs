using System.Numerics;

namespace Draskel.Engine;

/// <summary>A collider's shape in the world: a box, which may be turned, or everything within a radius around a line. A sphere's line has no length.</summary>
readonly struct PlacedCollider
{
    readonly bool isBox;
    readonly Vector3 centre, half, right, up, forward;
    readonly float radius, halfLine;

    public PlacedCollider(Collider collider)
    {
        var node = collider.Node;
        var scale = Vector3.Abs(node.Scale);
        centre = node.ToWorld(collider.Centre);
        right = node.Right;
        up = node.Up;
        forward = node.Forward;
        isBox = collider.Shape == Shape.Box;
        if (isBox)
        {
            half = collider.Size / 2 * scale;
            Reach = half.Length();
            return;
        }

        radius = collider.Radius * (collider.Shape == Shape.Sphere
            ? MathF.Max(scale.X, MathF.Max(scale.Y, scale.Z))
            : MathF.Max(scale.X, scale.Z));
        if (collider.Shape == Shape.Capsule) halfLine = MathF.Max(0, collider.Height / 2 * scale.Y - radius);
        Reach = radius + halfLine;
    }

    public PlacedCollider(Vector3 centre, float radius) : this()
    {
        this.centre = centre;
        this.radius = radius;
        Reach = radius;
        up = Vector3.UnitY;
    }

    /// <summary>The radius of a ball around all of it.</summary>
    float Reach { get; }

    public bool Touches(in PlacedCollider other)
    {
        var reach = Reach + other.Reach;
        if (Vector3.DistanceSquared(centre, other.centre) > reach * reach) return false;
        if (isBox && other.isBox) return !IsApart(other) && !other.IsApart(this) && !IsApartAcross(other);
        return isBox ? other.LineTouches(this) : LineTouches(other);
    }

    /// <summary>Whether this shape's line comes within its radius of the other shape. The distance has a single minimum along the line, which a ternary search
    /// finds.</summary>
    bool LineTouches(in PlacedCollider other)
    {
        float low = -halfLine, high = halfLine;
        while (high - low > .002f)
        {
            float third = (high - low) / 3, one = other.Distance(centre + up * (low + third)),
                two = other.Distance(centre + up * (high - third));
            if (MathF.Min(one, two) <= radius) return true;
            if (one < two) high -= third;
            else low += third;
        }
        return other.Distance(centre + up * ((low + high) / 2)) <= radius;
    }

    /// <summary>The distance from a point to the surface; 0 within.</summary>
    float Distance(Vector3 point)
    {
        var away = point - centre;
        if (!isBox) return MathF.Max(0, (away - up * Math.Clamp(Vector3.Dot(away, up), -halfLine, halfLine)).Length() - radius);
        var along = Vector3.Abs(new(Vector3.Dot(away, right), Vector3.Dot(away, up), Vector3.Dot(away, forward)));
        return Vector3.Max(along - half, Vector3.Zero).Length();
    }

    /// <summary>Whether there is a gap between two boxes along one of this box's axes. Two boxes are apart if there is such a gap along an axis of either box,
    /// or at right angles to an edge of each (<c>IsApartAcross</c>).</summary>
    bool IsApart(in PlacedCollider other) => IsGap(other, right) || IsGap(other, up) || IsGap(other, forward);

    bool IsApartAcross(in PlacedCollider other) => IsGapAcross(other, right) || IsGapAcross(other, up) || IsGapAcross(other, forward);

    bool IsGapAcross(in PlacedCollider other, Vector3 edge) =>
        IsGap(other, Vector3.Cross(edge, other.right)) || IsGap(other, Vector3.Cross(edge, other.up))
            || IsGap(other, Vector3.Cross(edge, other.forward));

    bool IsGap(in PlacedCollider other, Vector3 axis) =>
        MathF.Abs(Vector3.Dot(other.centre - centre, axis)) > Span(axis) + other.Span(axis) + 1e-6f;

    float Span(Vector3 axis) => half.X * MathF.Abs(Vector3.Dot(right, axis)) + half.Y * MathF.Abs(Vector3.Dot(up, axis))
        + half.Z * MathF.Abs(Vector3.Dot(forward, axis));
}
