namespace Draskel.Lockstep.Tests;

/// <summary>A collider in floating point and with plain formulas, to check the answers of the fast ones.</summary>
internal sealed class SlowShape
{
    private readonly Shape3D _shape;
    private readonly Vec _centre;
    private readonly Vec[] _axes;

    public SlowShape(Shape3D shape, Transform3D transform)
    {
        _shape = shape;
        _axes =
        [
            .. new[] { FixedVector3.Right, FixedVector3.Up, FixedVector3.Forward }.Select(axis => Turn(transform.Rotation, Vec.Of(axis))),
        ];
        _centre = Vec.Of(transform.Position) + Turn(transform.Rotation, Vec.Of(shape.Offset));
    }

    /// <summary>The distance from a point to the shape's surface. Below zero: the point lies inside. <c>grown</c>: by how much the shape is enlarged.</summary>
    public double DistanceTo(Vec point, double grown = 0)
    {
        if (_shape.Type == ColliderShape.Box)
        {
            var sides = Enumerable.Range(0, 3).Select(i => Math.Abs((point - _centre).Dot(_axes[i])) - Extent(i)).ToArray();
            var outside = Math.Sqrt(sides.Sum(side => side > 0 ? side * side : 0));
            return (outside > 0 ? outside : sides.Max()) - grown;
        }

        return (point - NearestOnLine(point)).Length - _shape.Radius.ToDouble() - grown;
    }

    public Vec NearestPointTo(Vec point)
    {
        if (_shape.Type == ColliderShape.Box)
        {
            var result = _centre;
            for (var i = 0; i < 3; i++) result += _axes[i] * Math.Clamp((point - _centre).Dot(_axes[i]), -Extent(i), Extent(i));
            return result;
        }

        var inner = NearestOnLine(point);
        var way = point - inner;
        return way.Length <= _shape.Radius.ToDouble() ? point : inner + way * (_shape.Radius.ToDouble() / way.Length);
    }

    /// <summary>How far it is to the shape in a direction. The search steps forward by its present distance to the shape, again and again, until it touches the
    /// shape. Infinite: it misses the shape.</summary>
    public double Enter(Vec start, Vec direction, double length, double grown)
    {
        for (double way = 0; way <= length;)
        {
            var distance = DistanceTo(start + direction * way, grown);
            if (distance < 1e-7) return way;
            way += distance;
        }

        return double.PositiveInfinity;
    }

    /// <summary>The distance between two shapes. Goes to and fro between the nearest points of both until they stay where they are.</summary>
    public double GapTo(SlowShape other)
    {
        var (mine, others) = (_centre, other._centre);
        for (var i = 0; i < 3000; i++)
        {
            var next = NearestPointTo(others);
            others = other.NearestPointTo(next);
            var moved = (next - mine).Length;
            mine = next;
            if (moved < 1e-9 || (mine - others).Length < 1e-9) break;
        }

        return (mine - others).Length;
    }

    private Vec NearestOnLine(Vec point)
    {
        var half = _shape.Type == ColliderShape.Capsule ? Math.Max(0, _shape.Height.ToDouble() / 2 - _shape.Radius.ToDouble()) : 0;
        return _centre + new Vec(0, Math.Clamp(point.Y - _centre.Y, -half, half), 0);
    }

    private double Extent(int axis) => (axis == 0 ? _shape.Extents.X : axis == 1 ? _shape.Extents.Y : _shape.Extents.Z).ToDouble();

    private static Vec Turn(FixedQuaternion rotation, Vec vector)
    {
        var q = new[] { rotation.X, rotation.Y, rotation.Z, rotation.W }.Select(part => part.ToDouble()).ToArray();
        var u = new Vec(q[0], q[1], q[2]);
        var twice = u.Cross(vector) * 2;
        return vector + twice * q[3] + u.Cross(twice);
    }
}

internal readonly record struct Vec(double X, double Y, double Z)
{
    public static Vec Of(FixedVector3 v) => new(v.X.ToDouble(), v.Y.ToDouble(), v.Z.ToDouble());
    public static Vec operator +(Vec a, Vec b) => new(a.X + b.X, a.Y + b.Y, a.Z + b.Z);
    public static Vec operator -(Vec a, Vec b) => new(a.X - b.X, a.Y - b.Y, a.Z - b.Z);
    public static Vec operator *(Vec a, double b) => new(a.X * b, a.Y * b, a.Z * b);
    public double Dot(Vec b) => X * b.X + Y * b.Y + Z * b.Z;
    public Vec Cross(Vec b) => new(Y * b.Z - Z * b.Y, Z * b.X - X * b.Z, X * b.Y - Y * b.X);
    public double Length => Math.Sqrt(Dot(this));
    public Vec Unit() => this * (1 / Length);
}
