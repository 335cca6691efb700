using System.Numerics;

namespace Draskel.Engine;

/// <summary>A collider's shape in the world: a box, which may be turned, or everything within a radius around a line. A sphere's line has no length.</summary>
internal readonly struct PlacedCollider
{
    private readonly bool _isBox;
    private readonly Vector3 _centre, _half, _right, _up, _forward;
    private readonly float _radius, _halfLine;

    public PlacedCollider(Collider collider)
    {
        var node = collider.Node;
        var scale = Vector3.Abs(node.Scale);
        _centre = node.ToWorld(collider.Centre);
        _right = node.Right;
        _up = node.Up;
        _forward = node.Forward;
        _isBox = collider.Shape == Shape.Box;
        if (_isBox)
        {
            _half = collider.Size / 2 * scale;
            Reach = _half.Length();
            return;
        }

        _radius = collider.Radius * (collider.Shape == Shape.Sphere
            ? MathF.Max(scale.X, MathF.Max(scale.Y, scale.Z))
            : MathF.Max(scale.X, scale.Z));
        if (collider.Shape == Shape.Capsule) _halfLine = MathF.Max(0, collider.Height / 2 * scale.Y - _radius);
        Reach = _radius + _halfLine;
    }

    public PlacedCollider(Vector3 centre, float radius) : this()
    {
        _centre = centre;
        _radius = radius;
        Reach = radius;
        _up = Vector3.UnitY;
    }

    /// <summary>The radius of a ball around all of it.</summary>
    private float Reach { get; }

    public bool Touches(in PlacedCollider other)
    {
        var reach = Reach + other.Reach;
        if (Vector3.DistanceSquared(_centre, other._centre) > reach * reach) return false;
        if (_isBox && other._isBox) return !IsApart(other) && !other.IsApart(this) && !IsApartAcross(other);
        return _isBox ? other.LineTouches(this) : LineTouches(other);
    }

    /// <summary>Whether this shape's line comes within its radius of the other shape. The distance has a single minimum along the line, which a ternary search
    /// finds.</summary>
    private bool LineTouches(in PlacedCollider other)
    {
        float low = -_halfLine, high = _halfLine;
        while (high - low > .002f)
        {
            float third = (high - low) / 3, one = other.Distance(_centre + _up * (low + third)),
                two = other.Distance(_centre + _up * (high - third));
            if (MathF.Min(one, two) <= _radius) return true;
            if (one < two) high -= third;
            else low += third;
        }
        return other.Distance(_centre + _up * ((low + high) / 2)) <= _radius;
    }

    /// <summary>The distance from a point to the surface; 0 within.</summary>
    private float Distance(Vector3 point)
    {
        var away = point - _centre;
        if (!_isBox) return MathF.Max(0, (away - _up * Math.Clamp(Vector3.Dot(away, _up), -_halfLine, _halfLine)).Length() - _radius);
        var along = Vector3.Abs(new(Vector3.Dot(away, _right), Vector3.Dot(away, _up), Vector3.Dot(away, _forward)));
        return Vector3.Max(along - _half, Vector3.Zero).Length();
    }

    /// <summary>Whether there is a gap between two boxes along one of this box's axes. Two boxes are apart if there is such a gap along an axis of either box,
    /// or at right angles to an edge of each (<c>IsApartAcross</c>).</summary>
    private bool IsApart(in PlacedCollider other) => IsGap(other, _right) || IsGap(other, _up) || IsGap(other, _forward);

    private bool IsApartAcross(in PlacedCollider other) => IsGapAcross(other, _right) || IsGapAcross(other, _up) || IsGapAcross(other, _forward);

    private bool IsGapAcross(in PlacedCollider other, Vector3 edge) =>
        IsGap(other, Vector3.Cross(edge, other._right)) || IsGap(other, Vector3.Cross(edge, other._up))
            || IsGap(other, Vector3.Cross(edge, other._forward));

    private bool IsGap(in PlacedCollider other, Vector3 axis) =>
        MathF.Abs(Vector3.Dot(other._centre - _centre, axis)) > Span(axis) + other.Span(axis) + 1e-6f;

    private float Span(Vector3 axis) => _half.X * MathF.Abs(Vector3.Dot(_right, axis)) + _half.Y * MathF.Abs(Vector3.Dot(_up, axis))
        + _half.Z * MathF.Abs(Vector3.Dot(_forward, axis));
}
