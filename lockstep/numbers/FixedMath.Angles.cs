using System.Numerics;

namespace Draskel.Lockstep;

// Trigonometry. Angles are stored as fractions of a full turn, so that a 64-bit number overflows exactly after a full turn.
public static partial class FixedMath
{
    /// <summary>Converts 1/65536 radian into fractions of a turn, of which 2^64 are a full turn.</summary>
    private const ulong TurnsPerRadian = 44798133900177;

    public static Fixed Sin(Fixed radians) => Fixed.FromRaw(RoundFine(SinOfTurn(ToTurn(radians))));
    public static Fixed Cos(Fixed radians) => Fixed.FromRaw(RoundFine(CosOfTurn(ToTurn(radians))));

    /// <summary>The angle from the x axis to the point, from -pi to pi; 0 for the origin.</summary>
    public static Fixed Atan2(Fixed y, Fixed x) => Fixed.FromRaw(TurnToRadians(TurnOf(y.Raw, x.Raw)));

    internal static ulong ToTurn(Fixed radians) => (ulong)radians.Raw * TurnsPerRadian;

    internal static long CosOfTurn(ulong turn) => SinOfTurn(turn + (1UL << 62));

    /// <summary>The sine, with 30 fraction bits.</summary>
    internal static long SinOfTurn(ulong turn)
    {
        // `x` is the angle within its quarter of the turn, from 0 to 1. In every second quarter the sine falls, so `x` is counted from the other end. In the
        // second half of the turn the sine is negative.
        var x = (long)(turn << 2 >> (64 - FineBits));
        if ((turn & (1UL << 62)) != 0) x = FineOne - x;
        var square = x * x >> FineBits;
        var sine = 161942L;
        sine = -5016767 + (sine * square >> FineBits);
        sine = 85564854 + (sine * square >> FineBits);
        sine = -693597876 + (sine * square >> FineBits);
        sine = 1686629674 + (sine * square >> FineBits);
        sine = sine * x >> FineBits;
        return (long)turn < 0 ? -sine : sine;
    }

    /// <summary>The angle from the x axis to the point, 2^32 being one turn. Only the direction of the point counts.</summary>
    internal static long TurnOf(long y, long x)
    {
        var (up, along) = (Math.Abs(y), Math.Abs(x));
        var (small, large) = up < along ? (up, along) : (along, up);
        if (large == 0) return 0;
        var surplus = Math.Max(0, 31 - BitOperations.LeadingZeroCount((ulong)large));
        var ratio = (small >> surplus << FineBits) / (large >> surplus);

        var square = ratio * ratio >> FineBits;
        var turn = -2771571L;
        turn = 14944793 + (turn * square >> FineBits);
        turn = -38219774 + (turn * square >> FineBits);
        turn = 65910749 + (turn * square >> FineBits);
        turn = -95074576 + (turn * square >> FineBits);
        turn = 136347799 + (turn * square >> FineBits);
        turn = -227831355 + (turn * square >> FineBits);
        turn = 683564821 + (turn * square >> FineBits);
        turn = turn * ratio >> FineBits;

        if (up >= along) turn = (1L << 30) - turn;
        if (x < 0) turn = (1L << 31) - turn;
        return y < 0 ? -turn : turn;
    }

    internal static Fixed TurnToDegrees(long turn) => Fixed.FromRaw((turn * 360 + (1L << 15)) >> 16);

    // The factor is 2 pi with 26 fraction bits.
    private static long TurnToRadians(long turn) => (turn * 421657428 + (1L << 41)) >> 42;
}
