using System.Runtime.CompilerServices;

namespace Draskel.Lockstep;

/// <summary>A fixed-point number with 16 fraction bits. Arithmetic with it gives the same results on every machine.
/// <para>Write a decimal constant such as 1.2 as <c>Fixed.Ratio(12, 10)</c>. The compiler calculates it in advance, and cuts off everything below
/// 1/65536.</para></summary>
public readonly partial struct Fixed(long raw) : IEquatable<Fixed>, IComparable<Fixed>
{
    public const int FractionBits = 16;
    private const long OneRaw = 1L << FractionBits;

    public readonly long Raw = raw;

    public static Fixed Zero => default;
    public static Fixed One => new(OneRaw);
    public static Fixed Half => new(OneRaw / 2);
    public static Fixed Pi => new(205887);
    public static Fixed MaxValue => new(long.MaxValue);
    public static Fixed MinValue => new(long.MinValue);

    /// <summary>The smallest step above zero.</summary>
    public static Fixed Epsilon => new(1);

    public static Fixed FromRaw(long raw) => new(raw);

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static Fixed Ratio(int numerator, int denominator) => new(numerator * OneRaw / denominator);

    public static implicit operator Fixed(int value) => new(value * OneRaw);

    public static Fixed operator +(Fixed a, Fixed b) => new(a.Raw + b.Raw);
    public static Fixed operator -(Fixed a, Fixed b) => new(a.Raw - b.Raw);
    public static Fixed operator -(Fixed a) => new(-a.Raw);

    /// <summary>Rounds down. Products from 2^31 on overflow.</summary>
    public static Fixed operator *(Fixed a, Fixed b) => new((a.Raw * b.Raw) >> FractionBits);
    public static Fixed operator *(Fixed a, int b) => new(a.Raw * b);
    public static Fixed operator *(int a, Fixed b) => new(a * b.Raw);

    /// <summary>Rounds toward zero.</summary>
    public static Fixed operator /(Fixed a, Fixed b) => new((a.Raw << FractionBits) / b.Raw);
    public static Fixed operator /(Fixed a, int b) => new(a.Raw / b);

    public static bool operator ==(Fixed a, Fixed b) => a.Raw == b.Raw;
    public static bool operator !=(Fixed a, Fixed b) => a.Raw != b.Raw;
    public static bool operator <(Fixed a, Fixed b) => a.Raw < b.Raw;
    public static bool operator >(Fixed a, Fixed b) => a.Raw > b.Raw;
    public static bool operator <=(Fixed a, Fixed b) => a.Raw <= b.Raw;
    public static bool operator >=(Fixed a, Fixed b) => a.Raw >= b.Raw;

    /// <summary>The whole part, rounded down.</summary>
    public int ToInt() => (int)(Raw >> FractionBits);

    /// <summary>The nearest whole number; halves go up.</summary>
    public int RoundToInt() => (int)((Raw + OneRaw / 2) >> FractionBits);

    public static Fixed Floor(Fixed value) => new(value.Raw & -OneRaw);
    public static Fixed Ceil(Fixed value) => new((value.Raw + OneRaw - 1) & -OneRaw);
    public static Fixed Round(Fixed value) => new((value.Raw + OneRaw / 2) & -OneRaw);

    public static Fixed Abs(Fixed value) => value.Raw < 0 ? -value : value;
    public static int Sign(Fixed value) => Math.Sign(value.Raw);
    public static Fixed Min(Fixed a, Fixed b) => a.Raw < b.Raw ? a : b;
    public static Fixed Max(Fixed a, Fixed b) => a.Raw > b.Raw ? a : b;
    public static Fixed Clamp(Fixed value, Fixed min, Fixed max) => value.Raw < min.Raw ? min : value.Raw > max.Raw ? max : value;
    public static Fixed Clamp01(Fixed value) => Clamp(value, Zero, One);

    /// <summary><c>t</c> is clamped to the range from 0 to 1.</summary>
    public static Fixed Lerp(Fixed from, Fixed to, Fixed t) => from + (to - from) * Clamp01(t);

    public bool Equals(Fixed other) => Raw == other.Raw;
    public override bool Equals(object? obj) => obj is Fixed other && Equals(other);
    public override int GetHashCode() => Raw.GetHashCode();
    public int CompareTo(Fixed other) => Raw.CompareTo(other.Raw);
}
