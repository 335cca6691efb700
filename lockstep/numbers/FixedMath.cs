using System.Numerics;

namespace Draskel.Lockstep;

/// <summary>Square roots, angles and powers, calculated with integers only. The polynomials use 30 fraction bits, so their results are off by little more than
/// half of the smallest unit of <c>Fixed</c>. Only large results of <c>Exp</c> are less exact.</summary>
public static partial class FixedMath
{
    internal const int FineBits = 30;
    internal const long FineOne = 1L << FineBits;

    /// <summary>Converts degrees into radians. Rotations are calculated with this factor, although it is a little too small: 90 degrees become 89.94.</summary>
    public static Fixed DegreesToRadians => Fixed.FromRaw(1143);

    public static Fixed Sqrt(Fixed value)
    {
        ArgumentOutOfRangeException.ThrowIfNegative(value.Raw);
        var raw = (ulong)value.Raw;
        return Fixed.FromRaw(raw >> (64 - Fixed.FractionBits) == 0
            ? (long)WholeSqrt(raw << Fixed.FractionBits)
            : (long)WholeSqrt(raw) << (Fixed.FractionBits / 2));
    }

    /// <summary>The root of a whole number, rounded down.</summary>
    internal static ulong WholeSqrt(ulong value)
    {
        if (value == 0) return 0;

        // Shifts the number up as far as possible and looks up a first root by its highest byte. That root has 8 correct bits, and each division below doubles
        // their number.
        var shift = BitOperations.LeadingZeroCount(value) & ~1;
        var scaled = value << shift;
        ulong root = FirstRoots[(int)(scaled >> 56) - 64];
        root = (root << 7) + (uint)(scaled >> 41) / (uint)root;
        root = (root << 15) + (scaled >> 17) / root;
        root >>= shift / 2;
        return root * root > value || root > uint.MaxValue ? root - 1 : root;
    }

    /// <summary>The root of each number from 64 to 255, times 16.</summary>
    private static ReadOnlySpan<byte> FirstRoots =>
    [
        128, 129, 130, 131, 132, 133, 134, 135, 136, 137, 138, 139, 140, 141, 142, 143,
        144, 144, 145, 146, 147, 148, 149, 150, 151, 151, 152, 153, 154, 155, 156, 156,
        157, 158, 159, 160, 160, 161, 162, 163, 164, 164, 165, 166, 167, 167, 168, 169,
        170, 170, 171, 172, 173, 173, 174, 175, 176, 176, 177, 178, 179, 179, 180, 181,
        181, 182, 183, 183, 184, 185, 186, 186, 187, 188, 188, 189, 190, 190, 191, 192,
        192, 193, 194, 194, 195, 196, 196, 197, 198, 198, 199, 200, 200, 201, 201, 202,
        203, 203, 204, 205, 205, 206, 206, 207, 208, 208, 209, 210, 210, 211, 211, 212,
        213, 213, 214, 214, 215, 216, 216, 217, 217, 218, 219, 219, 220, 220, 221, 221,
        222, 223, 223, 224, 224, 225, 225, 226, 227, 227, 228, 228, 229, 229, 230, 230,
        231, 232, 232, 233, 233, 234, 234, 235, 235, 236, 237, 237, 238, 238, 239, 239,
        240, 240, 241, 241, 242, 242, 243, 243, 244, 244, 245, 246, 246, 247, 247, 248,
        248, 249, 249, 250, 250, 251, 251, 252, 252, 253, 253, 254, 254, 255, 255, 255,
    ];

    /// <summary>e to the power <c>value</c>. From 33 on, the result is the highest value of <c>Fixed</c>.</summary>
    public static Fixed Exp(Fixed value)
    {
        if (value.Raw >= 33 << Fixed.FractionBits) return Fixed.MaxValue;
        if (value.Raw < -(12 << Fixed.FractionBits)) return Fixed.Zero;

        const long log2OfE = 1549082005;
        var power = value.Raw * log2OfE >> Fixed.FractionBits;
        var whole = (int)(power >> FineBits);
        var part = power & (FineOne - 1);
        var result = 235034L;
        result = 1329755 + (result * part >> FineBits);
        result = 10399164 + (result * part >> FineBits);
        result = 59571434 + (result * part >> FineBits);
        result = 257945589 + (result * part >> FineBits);
        result = 744260843 + (result * part >> FineBits);
        result = FineOne + (result * part >> FineBits);

        var shift = FineBits - Fixed.FractionBits - whole;
        return Fixed.FromRaw(shift > 0 ? (result + (1L << (shift - 1))) >> shift : result << -shift);
    }

    /// <summary>The natural logarithm.</summary>
    public static Fixed Ln(Fixed value)
    {
        ArgumentOutOfRangeException.ThrowIfNegativeOrZero(value.Raw);

        // value = mantissa * 2^power with a mantissa from 0.75 to 1.5, where the series ends quickly.
        var power = 63 - BitOperations.LeadingZeroCount((ulong)value.Raw);
        var mantissa = power > FineBits ? value.Raw >> (power - FineBits) : value.Raw << (FineBits - power);
        if (mantissa > FineOne * 3 / 2) (mantissa, power) = (mantissa / 2, power + 1);

        // ln m = 2 (s + s^3/3 + s^5/5 + ...), s = (m - 1) / (m + 1)
        var s = ((mantissa - FineOne) << FineBits) / (mantissa + FineOne);
        var square = s * s >> FineBits;
        var series = FineOne / 11;
        for (var odd = 9; odd > 0; odd -= 2) series = FineOne / odd + (series * square >> FineBits);

        const long lnOf2 = 744261118;
        var result = 2 * (s * series >> FineBits) + (power - Fixed.FractionBits) * lnOf2;
        return Fixed.FromRaw(RoundFine(result));
    }

    /// <summary>Rounds a number with 30 fraction bits to 16.</summary>
    internal static long RoundFine(long fine) => (fine + (1L << (FineBits - Fixed.FractionBits - 1))) >> (FineBits - Fixed.FractionBits);
}
