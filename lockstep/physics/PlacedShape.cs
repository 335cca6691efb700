using System.Runtime.CompilerServices;

namespace Draskel.Lockstep;

/// <summary>A collider's shape at its place in the world. Queries ask where a line enters the shape, which point of its surface is nearest, or whether it
/// touches another shape.
/// <para>Distances along a line have 20 fraction bits, like those of <c>CastRay</c>.</para></summary>
internal readonly struct PlacedShape
{
    /// <summary>Special results of <c>Enter</c>, which aren't distances.</summary>
    public const long Missed = long.MaxValue;
    public const long StartsInside = -1;

    private const int Finer = CastRay.Finer;

    /// <summary>A point that is no farther outside than this counts as being on the surface: hit points are rounded, and may lie a little outside.</summary>
    private const long OnSurface = 1 << Finer;

    public readonly bool IsBox;
    public readonly FixedVector3 Centre;

    /// <summary>How far a point of the shape can lie from the centre, seen from above. Set only for parts of the map.</summary>
    public readonly Fixed FlatReach;

    /// <summary>The radius of a sphere or capsule. A capsule is a sphere that is moved along a vertical line, which is twice as long as
    /// <c>_halfLine</c>.</summary>
    private readonly Fixed _radius;
    private readonly Fixed _halfLine;

    private readonly FixedVector3 _extents;
    private readonly FineVector _right;
    private readonly FineVector _up;
    private readonly FineVector _forward;

    public PlacedShape(in Shape3D shape, in Transform3D transform)
    {
        Centre = transform.Position + (shape.Offset == default ? default : transform.Rotation * shape.Offset);
        IsBox = shape.Type == ColliderShape.Box;
        if (!IsBox)
        {
            _radius = shape.Radius;
            if (shape.Type == ColliderShape.Capsule) _halfLine = Fixed.Max(0, (shape.Height / 2) - shape.Radius);
            return;
        }

        _extents = shape.Extents;
        (_right, _up, _forward) = AxesOf(transform.Rotation);
    }

    public PlacedShape(StaticCollider collider)
        : this(
            new Shape3D { Type = collider.Type, Radius = collider.Radius, Extents = collider.Extents },
            new Transform3D { Position = collider.Position, Rotation = collider.Rotation }) =>
        FlatReach = Reach.XOZ.Length;

    public bool IsEmpty => IsBox ? _extents == default : _radius <= 0;

    /// <summary>Half the size of the shape's bounding box, whose sides follow the world's axes.</summary>
    public FixedVector3 Reach
    {
        get
        {
            if (!IsBox) return new(_radius, _radius + _halfLine, _radius);
            var (right, up, forward, extents) = (_right, _up, _forward, _extents);
            return new(Span(right.X, up.X, forward.X), Span(right.Y, up.Y, forward.Y), Span(right.Z, up.Z, forward.Z));

            Fixed Span(long x, long y, long z) => Fixed.FromRaw(
                ((Math.Abs(x) * extents.X.Raw + Math.Abs(y) * extents.Y.Raw + Math.Abs(z) * extents.Z.Raw) >> FixedMath.FineBits) + 1);
        }
    }

    /// <summary>The distance along the line at which it enters the shape, or <c>Missed</c> or <c>StartsInside</c>. For a moving sphere, pass its radius as
    /// <c>grown</c>: it meets the shape where the line enters the shape that is enlarged by that radius.</summary>
    public long Enter(in CastRay line, Fixed grown) =>
        IsBox ? EnterBox(line, grown.Raw << Finer) : EnterRound(line, (_radius.Raw + grown.Raw) << Finer);

    /// <summary>The nearest point of the surface, the direction out of the shape at that point, and the distance to it. The distance is below zero inside of
    /// the shape.</summary>
    public Surface SurfaceNear(FixedVector3 point)
    {
        if (IsBox) return BoxSurfaceNear(point);

        var inner = Centre + new FixedVector3(0, Fixed.Clamp(point.Y - Centre.Y, -_halfLine, _halfLine), 0);
        var away = point - inner;
        var normal = away == default ? new(0, 0, FixedMath.FineOne) : FineVector.Unit(away);
        return new(inner + Scale(normal, _radius), normal, away.Length - _radius);
    }

    /// <summary>The point of a vertical line that is nearest to the shape. If the line passes through a box, it is the middle of the part inside.</summary>
    public FixedVector3 NearestOnUpright(FixedVector3 middle, Fixed halfLine)
    {
        Fixed height;
        if (IsBox && (_right.Y | _forward.Y) != 0)
        {
            height = (NearestHeight(middle, halfLine, false) + NearestHeight(middle, halfLine, true)) / 2;
        }
        else
        {
            // The shape is upright, like the line: take the middle of the heights that they share. If they share none, the clamp below gives the line's nearest
            // end.
            var above = Centre.Y - middle.Y;
            var half = IsBox ? _extents.Y : _halfLine;
            height = (Fixed.Min(halfLine, above + half) + Fixed.Max(-halfLine, above - half)) / 2;
        }

        return middle + new FixedVector3(0, Fixed.Clamp(height, -halfLine, halfLine), 0);
    }

    public bool Touches(in PlacedShape other)
    {
        if (other.IsBox) return IsBox ? TouchesBox(other) : other.Touches(this);
        return SurfaceNear(NearestOnUpright(other.Centre, other._halfLine)).Distance <= other._radius;
    }

    private long EnterRound(in CastRay line, long radius)
    {
        var x = Centre.X.Raw - line.Start.X.Raw;
        var y = Centre.Y.Raw - line.Start.Y.Raw;
        var z = Centre.Z.Raw - line.Start.Z.Raw;
        if (_halfLine == 0) return EnterSphere(line, x, y, z, radius);

        // Looks at the capsule from above, as a circle. From there, the line is shorter: `flat` says how much.
        ref readonly var way = ref line.Direction;
        var flat = (long)FixedMath.WholeSqrt((ulong)(way.X * way.X + way.Z * way.Z));
        var aside = Math.Abs(x * way.Z - z * way.X) << Finer;
        if (aside > radius * flat) return Missed;

        var start = StartsInside;
        const long almostUpright = 1 << 8;
        if (flat > almostUpright)
        {
            var sideways = aside / flat;
            var half = (long)FixedMath.WholeSqrt((ulong)(radius * radius - sideways * sideways));
            var along = ((x * way.X + z * way.Z) << Finer) / flat;
            if (along + half < 0) return Missed;
            var flatStart = along - half;
            if (flatStart >= 0)
            {
                if (flatStart > line.Length) return Missed;
                start = (flatStart << FixedMath.FineBits) / flat;
                if (start > line.Length) return Missed;
            }
        }
        else if (x * x + z * z > (radius >> Finer) * (radius >> Finer))
        {
            return Missed;
        }

        // Decides by the height of the hit: between the ends of the inner line, the ray meets the capsule's straight part. Otherwise, it meets one of the two
        // round ends.
        var height = (Math.Max(start, 0) * way.Y >> FixedMath.FineBits) - (y << Finer);
        var halfLine = _halfLine.Raw << Finer;
        if (Math.Abs(height) <= halfLine) return start;
        return EnterSphere(line, x, height > 0 ? y + _halfLine.Raw : y - _halfLine.Raw, z, radius);
    }

    private static long EnterSphere(in CastRay line, long x, long y, long z, long radius)
    {
        const int shift = FixedMath.FineBits - Finer;
        ref readonly var way = ref line.Direction;
        var asideX = (y * way.Z - z * way.Y) >> shift;
        var asideY = (z * way.X - x * way.Z) >> shift;
        var asideZ = (x * way.Y - y * way.X) >> shift;
        if (Math.Abs(asideX) > radius || Math.Abs(asideY) > radius || Math.Abs(asideZ) > radius) return Missed;

        var left = radius * radius - (asideX * asideX + asideY * asideY + asideZ * asideZ);
        if (left < 0) return Missed;

        var half = (long)FixedMath.WholeSqrt((ulong)left);
        var along = (x * way.X + y * way.Y + z * way.Z) >> shift;
        var distance = along - half;
        if (distance < 0) return along + half < 0 ? Missed : StartsInside;
        return distance <= line.Length ? distance : Missed;
    }

    private long EnterBox(in CastRay line, long grown)
    {
        var (x, y, z) = ToLocal(line.Start);
        var wayX = FineVector.Dot(line.Direction, _right);
        var wayY = FineVector.Dot(line.Direction, _up);
        var wayZ = FineVector.Dot(line.Direction, _forward);
        var sizeX = (_extents.X.Raw << Finer) + grown;
        var sizeY = (_extents.Y.Raw << Finer) + grown;
        var sizeZ = (_extents.Z.Raw << Finer) + grown;

        // The line is in the box once it has passed the last of the sides that face it.
        var enterX = EnterSlab(x, wayX, sizeX, line.Length);
        var enterY = EnterSlab(y, wayY, sizeY, line.Length);
        var enterZ = EnterSlab(z, wayZ, sizeZ, line.Length);
        var distance = Math.Max(enterX, Math.Max(enterY, enterZ));
        if (distance == Missed) return distance;
        if (distance >= 0
            && !(IsWithin(x, wayX, sizeX, distance) && IsWithin(y, wayY, sizeY, distance) && IsWithin(z, wayZ, sizeZ, distance)))
            return Missed;
        if (grown == 0) return distance;

        // Finds where the sphere touches a box's edge or corner, by Newton's method. The squared distance falls more and more slowly on the way there, so no
        // step goes past that point.
        var isInside = distance < 0;
        for (distance = Math.Max(distance, 0); distance <= line.Length;)
        {
            var (outX, outY, outZ) = (Outside(x, wayX, sizeX - grown), Outside(y, wayY, sizeY - grown), Outside(z, wayZ, sizeZ - grown));
            var gap = outX * outX + outY * outY + outZ * outZ - grown * grown;
            if (gap <= 0) return isInside ? StartsInside : distance;
            var fall = -(outX * wayX + outY * wayY + outZ * wayZ) >> (FixedMath.FineBits - 1);
            if (fall <= 0) return Missed;
            var step = gap / fall;
            if (step == 0) return distance;
            distance += step;
            isInside = false;
        }

        return Missed;

        long Outside(long place, long way, long size)
        {
            var there = place + (way * distance >> FixedMath.FineBits);
            return there - Math.Clamp(there, -size, size);
        }
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    private static long EnterSlab(long place, long way, long size, long length)
    {
        var outside = Math.Abs(place) - size;
        if (outside < 0) return StartsInside;
        var speed = place < 0 ? way : -way;
        if (speed <= 0) return outside == 0 && speed == 0 ? StartsInside : Missed;
        if (outside > length) return Missed;
        var distance = (outside << FixedMath.FineBits) / speed;
        return distance <= length ? distance : Missed;
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    private static bool IsWithin(long place, long way, long size, long distance)
    {
        const long rounding = 2;
        return Math.Abs(place + (way * distance >> FixedMath.FineBits)) <= size + rounding;
    }

    private Surface BoxSurfaceNear(FixedVector3 point)
    {
        var (x, y, z) = ToLocal(point);
        var (sizeX, sizeY, sizeZ) = (_extents.X.Raw << Finer, _extents.Y.Raw << Finer, _extents.Z.Raw << Finer);
        var (outX, outY, outZ) = (Math.Abs(x) - sizeX, Math.Abs(y) - sizeY, Math.Abs(z) - sizeZ);
        var farthest = Math.Max(outX, Math.Max(outY, outZ));

        // If the point is inside of the box, or outside of only one of its sides, the nearest side has the answer. Otherwise, an edge or a corner is nearest,
        // and the normal leads from there to the point.
        var sides = (outX > OnSurface ? 1 : 0) + (outY > OnSurface ? 1 : 0) + (outZ > OnSurface ? 1 : 0);
        FineVector normal;
        long distance;
        if (sides <= 1)
        {
            distance = farthest;
            if (farthest == outX) (normal, x) = x < 0 ? (-_right, -sizeX) : (_right, sizeX);
            else if (farthest == outZ) (normal, z) = z < 0 ? (-_forward, -sizeZ) : (_forward, sizeZ);
            else (normal, y) = y < 0 ? (-_up, -sizeY) : (_up, sizeY);
        }
        else
        {
            var away = FineVector.Unit(x - Clamp(x, sizeX), y - Clamp(y, sizeY), z - Clamp(z, sizeZ));
            normal = ToWorld(away.X, away.Y, away.Z);
            distance = (long)FixedMath.WholeSqrt(Square(outX) + Square(outY) + Square(outZ));
        }

        var place = ToWorld(Clamp(x, sizeX), Clamp(y, sizeY), Clamp(z, sizeZ));
        return new(Centre + new FixedVector3(Coarse(place.X), Coarse(place.Y), Coarse(place.Z)), normal, Coarse(distance));

        static long Clamp(long value, long size) => Math.Clamp(value, -size, size);
        static ulong Square(long outside) => outside > 0 ? (ulong)(outside * outside) : 0;
    }

    /// <summary>The height at which a vertical line comes nearest to the box. If there are several, it is the lowest, or the highest with <c>fromAbove</c>.
    /// From bottom to top, the distance falls and then rises, so its slope tells in which half of the line to search on.</summary>
    private Fixed NearestHeight(FixedVector3 middle, Fixed halfLine, bool fromAbove)
    {
        var (x, y, z) = ToLocal(middle);
        var (low, high) = (-halfLine.Raw, halfLine.Raw);
        while (low < high)
        {
            var height = (low + high + (fromAbove ? 1 : 0)) >> 1;
            var slope = Slope(x, _right.Y, _extents.X, height) + Slope(y, _up.Y, _extents.Y, height)
                + Slope(z, _forward.Y, _extents.Z, height);
            if (fromAbove ? slope > 0 : slope >= 0) high = fromAbove ? height - 1 : height;
            else low = fromAbove ? height : height + 1;
        }

        return Fixed.FromRaw(low);

        static long Slope(long place, long up, Fixed extent, long height)
        {
            place += up * height >> (FixedMath.FineBits - Finer);
            var size = extent.Raw << Finer;
            var outside = place - Math.Clamp(place, -size, size);
            return (outside >> Finer) * (up >> Finer);
        }
    }

    /// <summary>For two boxes: they touch unless they lie apart along one of the axes of either, or along a cross product of two (the separating axis theorem).</summary>
    private bool TouchesBox(in PlacedShape other)
    {
        ReadOnlySpan<FineVector> mine = [_right, _up, _forward];
        ReadOnlySpan<FineVector> others = [other._right, other._up, other._forward];
        var way = other.Centre - Centre;
        foreach (var axis in mine)
        {
            if (IsApartAlong(axis, other, way)) return false;
        }

        foreach (var axis in others)
        {
            if (IsApartAlong(axis, other, way)) return false;
        }

        foreach (var a in mine)
        {
            foreach (var b in others)
            {
                // Leaves out parallel edges: their cross product is zero, apart from rounding errors, so it is no axis.
                var axis = FineVector.Cross(a, b);
                const long parallelWithin = FixedMath.FineOne >> 12;
                if (Math.Abs(axis.X) + Math.Abs(axis.Y) + Math.Abs(axis.Z) > parallelWithin && IsApartAlong(axis, other, way)) return false;
            }
        }

        return true;
    }

    private bool IsApartAlong(FineVector axis, in PlacedShape other, FixedVector3 way) =>
        Math.Abs(DotFixed(axis, way)) > ExtentAlong(axis) + other.ExtentAlong(axis) + OnSurface;

    private long ExtentAlong(FineVector axis) =>
        (Math.Abs(FineVector.Dot(axis, _right)) * _extents.X.Raw
            + Math.Abs(FineVector.Dot(axis, _up)) * _extents.Y.Raw
            + Math.Abs(FineVector.Dot(axis, _forward)) * _extents.Z.Raw) >> (FixedMath.FineBits - Finer);

    private (long X, long Y, long Z) ToLocal(FixedVector3 point)
    {
        var offset = point - Centre;
        return (DotFixed(_right, offset), DotFixed(_up, offset), DotFixed(_forward, offset));
    }

    private FineVector ToWorld(long x, long y, long z) => new(
        (_right.X * x + _up.X * y + _forward.X * z) >> FixedMath.FineBits,
        (_right.Y * x + _up.Y * y + _forward.Y * z) >> FixedMath.FineBits,
        (_right.Z * x + _up.Z * y + _forward.Z * z) >> FixedMath.FineBits);

    private static long DotFixed(FineVector axis, FixedVector3 vector) =>
        (axis.X * vector.X.Raw + axis.Y * vector.Y.Raw + axis.Z * vector.Z.Raw) >> (FixedMath.FineBits - Finer);

    private static Fixed Coarse(long fine) => Fixed.FromRaw((fine + (1 << (Finer - 1))) >> Finer);

    private static FixedVector3 Scale(FineVector direction, Fixed length) => new(
        Fixed.FromRaw((direction.X * length.Raw + (1 << 29)) >> FixedMath.FineBits),
        Fixed.FromRaw((direction.Y * length.Raw + (1 << 29)) >> FixedMath.FineBits),
        Fixed.FromRaw((direction.Z * length.Raw + (1 << 29)) >> FixedMath.FineBits));

    private static (FineVector Right, FineVector Up, FineVector Forward) AxesOf(FixedQuaternion q)
    {
        // The products have 32 fraction bits, of which 30 are kept.
        var (x, y, z, w) = (q.X.Raw, q.Y.Raw, q.Z.Raw, q.W.Raw);
        return (
            new(FixedMath.FineOne - Twice(y * y + z * z), Twice(x * y + z * w), Twice(x * z - y * w)),
            new(Twice(x * y - z * w), FixedMath.FineOne - Twice(x * x + z * z), Twice(y * z + x * w)),
            new(Twice(x * z + y * w), Twice(y * z - x * w), FixedMath.FineOne - Twice(x * x + y * y)));

        static long Twice(long product) => product >> 1;
    }
}

/// <summary>The surface of a shape near some point.</summary>
internal readonly struct Surface(FixedVector3 point, FineVector normal, Fixed distance)
{
    public readonly FixedVector3 Point = point;
    public readonly FineVector Normal = normal;
    public readonly Fixed Distance = distance;
}
