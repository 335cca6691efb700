using System.Runtime.CompilerServices;

namespace Draskel.Lockstep;

/// <summary>A quick first test for casts: it looks at them from above, and excludes nearly all colliders that the cast doesn't touch.</summary>
internal readonly struct BroadPhaseCast
{
    /// <summary>How far the rounded direction may be off at the end of the longest cast. The cast is widened by this.</summary>
    private const long Margin = 1 << 12;

    private readonly long _startX;
    private readonly long _startZ;
    private readonly long _wayX;
    private readonly long _wayZ;
    private readonly long _unit;
    private readonly long _length;
    private readonly long _radius;

    /// <summary>A circle that doesn't move, for overlaps.</summary>
    public BroadPhaseCast(FixedVector3 centre, Fixed radius) : this(new CastRay(centre, default, 0), radius) { }

    public BroadPhaseCast(in CastRay line, Fixed radius)
    {
        _startX = line.Start.X.Raw;
        _startZ = line.Start.Z.Raw;
        _radius = radius.Raw + Margin;
        _wayX = line.Direction.X >> (FixedMath.FineBits - Fixed.FractionBits);
        _wayZ = line.Direction.Z >> (FixedMath.FineBits - Fixed.FractionBits);
        var end = line.PointAt(line.Length);
        var (x, z) = (end.X.Raw - _startX, end.Z.Raw - _startZ);

        const long steep = 1 << (Fixed.FractionBits - 4);
        var longer = Math.Max(Math.Abs(_wayX), Math.Abs(_wayZ));
        var shorter = Math.Min(Math.Abs(_wayX), Math.Abs(_wayZ));
        if (longer < steep)
        {
            // A steep line is hardly more than a point when it is seen from above. It is replaced by a circle that contains all of it.
            _wayX = 1 << Fixed.FractionBits;
            _wayZ = 0;
            _unit = 1 << Fixed.FractionBits;
            _radius += Math.Abs(x) + Math.Abs(z);
            return;
        }

        // Seen from above, the direction is shorter than 1. All lengths here are multiplied by its length, which is rounded up.
        _unit = longer + (shorter / 2) + 1;
        _length = x * _wayX + z * _wayZ;
    }

    /// <summary>How far a point of the shape can lie from its entity, however that is turned.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static long ReachOf(in Shape3D shape) =>
        shape.Radius.Raw + (shape.Height.Raw / 2) + shape.Extents.X.Raw + shape.Extents.Y.Raw + shape.Extents.Z.Raw
            + Math.Abs(shape.Offset.X.Raw) + Math.Abs(shape.Offset.Y.Raw) + Math.Abs(shape.Offset.Z.Raw);

    public bool Passes(in PlacedShape shape) => Passes(shape.Centre, shape.FlatReach.Raw);

    /// <summary>Whether the cast may come as near to a point as <c>reach</c>, seen from above.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public bool Passes(FixedVector3 point, long reach)
    {
        var x = point.X.Raw - _startX;
        var z = point.Z.Raw - _startZ;
        reach = (reach + _radius) * _unit;
        var aside = x * _wayZ - z * _wayX;
        var along = x * _wayX + z * _wayZ;
        return (ulong)(aside + reach) <= (ulong)(reach * 2) && (ulong)(along + reach) <= (ulong)(_length + reach * 2);
    }
}
