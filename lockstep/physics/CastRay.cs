namespace Draskel.Lockstep;

/// <summary>The straight line along which a cast looks for colliders. Lengths along it have 20 fraction bits, so that the point of a hit is exact to the last
/// bit of <c>Fixed</c>.</summary>
internal readonly struct CastRay
{
    public const int Bits = 20;

    /// <summary>How many more fraction bits these lengths have than <c>Fixed</c>.</summary>
    public const int Finer = Bits - Fixed.FractionBits;

    /// <summary>Farther than any map; beyond it the arithmetic would overflow.</summary>
    private const long MaxLength = 4000L << Bits;

    public readonly FixedVector3 Start;
    public readonly FineVector Direction;
    public readonly long Length;

    public CastRay(FixedVector3 start, FixedVector3 way)
        : this(start, FineVector.Unit(way), long.MaxValue) =>
        Length = IsTooLong(way.X) || IsTooLong(way.Y) || IsTooLong(way.Z) ? MaxLength : Math.Min(MaxLength, Along(way));

    public CastRay(FixedVector3 start, FixedVector3 direction, Fixed length)
        : this(start, FineVector.Unit(direction), length.Raw >= MaxLength >> Finer ? MaxLength : length.Raw << Finer)
    {
    }

    private CastRay(FixedVector3 start, FineVector direction, long length)
    {
        Start = start;
        Direction = direction;
        Length = length;
    }

    public FixedVector3 PointAt(long distance) => new(
        Start.X + Part(Direction.X, distance), Start.Y + Part(Direction.Y, distance), Start.Z + Part(Direction.Z, distance));

    /// <summary>How far along the line a point lies. <c>offset</c>: the way from the line's start to that point.</summary>
    public long Along(FixedVector3 offset) =>
        (offset.X.Raw * Direction.X + offset.Y.Raw * Direction.Y + offset.Z.Raw * Direction.Z) >> (FixedMath.FineBits - Finer);

    private static bool IsTooLong(Fixed part) => Math.Abs(part.Raw) > MaxLength >> Finer;

    private static Fixed Part(long direction, long distance) =>
        Fixed.FromRaw(((direction * distance >> FixedMath.FineBits) + (1 << (Finer - 1))) >> Finer);
}
