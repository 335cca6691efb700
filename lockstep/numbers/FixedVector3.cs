using System.Runtime.CompilerServices;

namespace Draskel.Lockstep;

/// <summary>X is right, Y up and Z forward; a positive yaw turns forward to the right.</summary>
public struct FixedVector3(Fixed x, Fixed y, Fixed z) : IEquatable<FixedVector3>
{
    public Fixed X = x;
    public Fixed Y = y;
    public Fixed Z = z;

    public static FixedVector3 Zero => default;
    public static FixedVector3 One => new(1, 1, 1);
    public static FixedVector3 Right => new(1, 0, 0);
    public static FixedVector3 Left => new(-1, 0, 0);
    public static FixedVector3 Up => new(0, 1, 0);
    public static FixedVector3 Down => new(0, -1, 0);
    public static FixedVector3 Forward => new(0, 0, 1);
    public static FixedVector3 Back => new(0, 0, -1);

    /// <summary>The squared length. For vectors longer than 11.8 million units it doesn't fit into <c>Fixed</c>, and the result is the highest value.</summary>
    public readonly Fixed SqrLength
    {
        [MethodImpl(MethodImplOptions.AggressiveInlining)]
        get => IsShort ? Fixed.FromRaw((long)(ShortSquare >> Fixed.FractionBits)) : LongSqrLength;
    }

    public readonly Fixed Length
    {
        get
        {
            if (IsShort) return Fixed.FromRaw((long)FixedMath.WholeSqrt(ShortSquare));

            // The square of a long vector may need more than 64 bits. Then its lowest bits are dropped. The error stays below a millionth of the length.
            var square = LongSquare;
            var shift = 0;
            while (square > ulong.MaxValue)
            {
                square >>= 2;
                shift++;
            }

            return Fixed.FromRaw((long)FixedMath.WholeSqrt((ulong)square) << shift);
        }
    }

    /// <summary>The vector with length 1. A zero vector stays zero.</summary>
    public readonly FixedVector3 Normalized => FineVector.Unit(this).ToVector();

    /// <summary>The same point in the plane of the ground: z becomes <c>Y</c>.</summary>
    public readonly FixedVector2 XZ => new(X, Z);

    /// <summary>The same vector laid flat on the ground.</summary>
    public readonly FixedVector3 XOZ => new(X, 0, Z);

    private readonly bool IsShort
    {
        [MethodImpl(MethodImplOptions.AggressiveInlining)]
        get => ((X.Raw ^ (X.Raw >> 63)) | (Y.Raw ^ (Y.Raw >> 63)) | (Z.Raw ^ (Z.Raw >> 63))) >> 30 == 0;
    }

    private readonly ulong ShortSquare => (ulong)(X.Raw * X.Raw + Y.Raw * Y.Raw + Z.Raw * Z.Raw);

    private readonly Fixed LongSqrLength =>
        LongSquare >> Fixed.FractionBits is var square && square > long.MaxValue ? Fixed.MaxValue : Fixed.FromRaw((long)square);

    private readonly UInt128 LongSquare =>
        (UInt128)((Int128)X.Raw * X.Raw) + (UInt128)((Int128)Y.Raw * Y.Raw) + (UInt128)((Int128)Z.Raw * Z.Raw);

    public static FixedVector3 operator +(FixedVector3 a, FixedVector3 b) => new(a.X + b.X, a.Y + b.Y, a.Z + b.Z);
    public static FixedVector3 operator -(FixedVector3 a, FixedVector3 b) => new(a.X - b.X, a.Y - b.Y, a.Z - b.Z);
    public static FixedVector3 operator -(FixedVector3 a) => new(-a.X, -a.Y, -a.Z);
    public static FixedVector3 operator *(FixedVector3 a, Fixed b) => new(a.X * b, a.Y * b, a.Z * b);
    public static FixedVector3 operator *(Fixed a, FixedVector3 b) => b * a;
    public static FixedVector3 operator /(FixedVector3 a, Fixed b) => new(a.X / b, a.Y / b, a.Z / b);
    public static bool operator ==(FixedVector3 a, FixedVector3 b) => a.X == b.X && a.Y == b.Y && a.Z == b.Z;
    public static bool operator !=(FixedVector3 a, FixedVector3 b) => !(a == b);

    public static Fixed Dot(FixedVector3 a, FixedVector3 b) =>
        Fixed.FromRaw((a.X.Raw * b.X.Raw + a.Y.Raw * b.Y.Raw + a.Z.Raw * b.Z.Raw) >> Fixed.FractionBits);

    /// <summary>The cross product: that of <c>Up</c> and <c>Forward</c> is <c>Right</c>.</summary>
    public static FixedVector3 Cross(FixedVector3 a, FixedVector3 b) => new(
        Fixed.FromRaw((a.Y.Raw * b.Z.Raw - a.Z.Raw * b.Y.Raw) >> Fixed.FractionBits),
        Fixed.FromRaw((a.Z.Raw * b.X.Raw - a.X.Raw * b.Z.Raw) >> Fixed.FractionBits),
        Fixed.FromRaw((a.X.Raw * b.Y.Raw - a.Y.Raw * b.X.Raw) >> Fixed.FractionBits));

    public static Fixed Distance(FixedVector3 a, FixedVector3 b) => (a - b).Length;
    public static Fixed SqrDistance(FixedVector3 a, FixedVector3 b) => (a - b).SqrLength;

    /// <summary><c>t</c> is clamped to the range from 0 to 1.</summary>
    public static FixedVector3 Lerp(FixedVector3 from, FixedVector3 to, Fixed t) => from + (to - from) * Fixed.Clamp01(t);

    /// <summary>Turns <c>from</c> toward <c>to</c> and blends their lengths. If the two are level and exactly opposite, <c>from</c> turns about the vertical.
    /// <c>t</c> is clamped to the range from 0 to 1.</summary>
    public static FixedVector3 Slerp(FixedVector3 from, FixedVector3 to, Fixed t) => SlerpUnclamped(from, to, Fixed.Clamp01(t));

    public static FixedVector3 SlerpUnclamped(FixedVector3 from, FixedVector3 to, Fixed t)
    {
        if (t == Fixed.One) return to;
        var length = from.Length + (to.Length - from.Length) * t;
        return FineVector.Turn(FineVector.Unit(from), FineVector.Unit(to), t).ToVector() * length;
    }

    /// <summary>Mirrors a direction at a surface. <c>normal</c> must have length 1.</summary>
    public static FixedVector3 Reflect(FixedVector3 direction, FixedVector3 normal) => direction - normal * (2 * Dot(direction, normal));

    /// <summary>In degrees, from 0 to 180; 0 when either is zero.</summary>
    public static Fixed Angle(FixedVector3 a, FixedVector3 b) => FixedMath.TurnToDegrees(FineVector.TurnBetween(a, b));

    /// <summary>The angle between two vectors in degrees. It is positive if the cross product of <c>a</c> and <c>b</c> points to the same side as <c>axis</c>.
    /// Differences in height count as well.</summary>
    public static Fixed SignedAngle(FixedVector3 a, FixedVector3 b, FixedVector3 axis)
    {
        var side = FineVector.Dot(FineVector.Unit(axis), FineVector.Cross(FineVector.Unit(a), FineVector.Unit(b)));
        var angle = Angle(a, b);
        return side < 0 ? -angle : angle;
    }

    public readonly bool Equals(FixedVector3 other) => this == other;
    public override readonly bool Equals(object? obj) => obj is FixedVector3 other && this == other;
    public override readonly int GetHashCode() => unchecked((((X.GetHashCode() * 31) + Y.GetHashCode()) * 31) + Z.GetHashCode() + 506447);
    public override readonly string ToString() => $"({X}, {Y}, {Z})";
}
