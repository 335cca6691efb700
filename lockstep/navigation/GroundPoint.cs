using System.Runtime.CompilerServices;

namespace Draskel.Lockstep;

/// <summary>A point of the ground, in steps of 1/65536 unit. Its coordinates are so small that the product of two distances always fits into a
/// <c>long</c>.</summary>
internal readonly record struct GroundPoint(int X, int Z)
{
    private const long Farthest = 4000L << Fixed.FractionBits;

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static GroundPoint Of(Fixed x, Fixed z) =>
        new((int)Math.Clamp(x.Raw, -Farthest, Farthest), (int)Math.Clamp(z.Raw, -Farthest, Farthest));

    public static GroundPoint Of(FixedVector3 point) => Of(point.X, point.Z);

    public FixedVector3 ToVector() => new(Fixed.FromRaw(X), 0, Fixed.FromRaw(Z));

    /// <summary>Above zero when <c>c</c> lies to the left of the way from <c>a</c> to <c>b</c>, seen from above with x to the right and z up.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static long Side(GroundPoint a, GroundPoint b, GroundPoint c) =>
        ((long)b.X - a.X) * ((long)c.Z - a.Z) - ((long)b.Z - a.Z) * ((long)c.X - a.X);

    /// <summary>How far <c>Side</c> may be off when one of the points was rounded: with a result this near to zero, <c>c</c> still counts as on the line.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static long Tolerance(GroundPoint a, GroundPoint b) => Math.Abs((long)b.X - a.X) + Math.Abs((long)b.Z - a.Z);

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static long SqrDistance(GroundPoint a, GroundPoint b)
    {
        long x = (long)b.X - a.X, z = (long)b.Z - a.Z;
        return x * x + z * z;
    }

    public static int Distance(GroundPoint a, GroundPoint b) => (int)FixedMath.WholeSqrt((ulong)SqrDistance(a, b));
}
