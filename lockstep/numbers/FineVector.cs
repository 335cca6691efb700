using System.Numerics;

namespace Draskel.Lockstep;

/// <summary>A direction with 30 fraction bits, for intermediate results: <c>Fixed</c> has only 16 and would round them too early.</summary>
internal readonly record struct FineVector(long X, long Y, long Z)
{
    private const int Bits = FixedMath.FineBits;

    /// <summary>The direction of any vector, however short or long; zero stays zero.</summary>
    public static FineVector Unit(FixedVector3 vector) => Unit(vector.X.Raw, vector.Y.Raw, vector.Z.Raw);

    public static FineVector Unit(long x, long y, long z)
    {
        var extent = (ulong)(x ^ (x >> 63)) | (ulong)(y ^ (y >> 63)) | (ulong)(z ^ (z >> 63));
        if (extent == 0 && (x | y | z) == 0) return default;

        var shift = BitOperations.LeadingZeroCount(extent) - (64 - Bits);
        if (shift > 0) (x, y, z) = (x << shift, y << shift, z << shift);
        else (x, y, z) = (x >> -shift, y >> -shift, z >> -shift);

        var length = FixedMath.WholeSqrt((ulong)(x * x + y * y + z * z));
        var inverse = (long)((1UL << 62) / length);
        return new(Scale(x, inverse), Scale(y, inverse), Scale(z, inverse));
    }

    public FixedVector3 ToVector() => new(
        Fixed.FromRaw(FixedMath.RoundFine(X)), Fixed.FromRaw(FixedMath.RoundFine(Y)), Fixed.FromRaw(FixedMath.RoundFine(Z)));

    public static FineVector operator -(FineVector a) => new(-a.X, -a.Y, -a.Z);

    public static long Dot(FineVector a, FineVector b) => (a.X * b.X + a.Y * b.Y + a.Z * b.Z) >> Bits;

    public static FineVector Cross(FineVector a, FineVector b) => new(
        (a.Y * b.Z - a.Z * b.Y) >> Bits, (a.Z * b.X - a.X * b.Z) >> Bits, (a.X * b.Y - a.Y * b.X) >> Bits);

    /// <summary>The angle between two vectors, 2^32 being a full turn.</summary>
    public static long TurnBetween(FixedVector3 a, FixedVector3 b)
    {
        var (from, to) = (Unit(a), Unit(b));
        return FixedMath.TurnOf(Cross(from, to).Length, Dot(from, to));
    }

    /// <summary>Turns one direction toward another. <c>t</c>: which part of the angle between them. 0 gives <c>from</c>, 1 gives <c>to</c>.</summary>
    public static FineVector Turn(FineVector from, FineVector to, Fixed t)
    {
        var cosine = Dot(from, to);
        var aside = new FineVector(to.X - (from.X * cosine >> Bits), to.Y - (from.Y * cosine >> Bits), to.Z - (from.Z * cosine >> Bits));
        var angle = FixedMath.TurnOf(aside.Length, cosine);

        const long oppositeWithin = 1L << (Bits - 18);
        if (cosine < 0 && aside.Length < oppositeWithin)
            aside = (from.X | from.Z) != 0 ? new(from.Z, 0, -from.X) : new(0, 0, FixedMath.FineOne);
        aside = Unit(aside.X, aside.Y, aside.Z);

        var turn = (ulong)(angle * t.Raw) << (32 - Fixed.FractionBits);
        var (sine, newCosine) = (FixedMath.SinOfTurn(turn), FixedMath.CosOfTurn(turn));
        return new(
            (from.X * newCosine + aside.X * sine) >> Bits,
            (from.Y * newCosine + aside.Y * sine) >> Bits,
            (from.Z * newCosine + aside.Z * sine) >> Bits);
    }

    private long Length => (long)FixedMath.WholeSqrt((ulong)(X * X + Y * Y + Z * Z));

    // `inverse` has 62 fraction bits minus those of the length, so that the product has 62 fraction bits. They are rounded to 30.
    private static long Scale(long part, long inverse) => (part * inverse + (1L << (61 - Bits))) >> (62 - Bits);
}
