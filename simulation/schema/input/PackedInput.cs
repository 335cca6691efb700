namespace Draskel.Simulation;

/// <summary>Packs an input into the 52 bits that are sent in every tick: four buttons, and three sticks of 10 bits of angle and 6 of length.
/// The player's own machine has to run with the unpacked values, too: all others get only those.</summary>
public static class PackedInput
{
    private const int AngleBits = 10;
    private const int LengthBits = 6;
    private const int LongestStick = (1 << LengthBits) - 1;

    // 2 pi with 16 + 10 fraction bits, so that quarter turns are exact.
    private const long FullTurn = 421657428;

    public static PlayerInput Pack(this in Input input) => new(
        Bits(input.DashButton, 0) | Bits(input.FireButton, 1) | Bits(input.QuickActionButton1, 2) | Bits(input.QuickActionButton2, 3)
        | (Bits(input.AimDirection) << 4) | (Bits(input.DashDirection) << 20) | (Bits(input.MoveDirection) << 36),
        Repeatable: true);

    public static Input Unpack(this PlayerInput input) => new()
    {
        DashButton = new((input.Bits & 1) != 0),
        FireButton = new((input.Bits & 2) != 0),
        QuickActionButton1 = new((input.Bits & 4) != 0),
        QuickActionButton2 = new((input.Bits & 8) != 0),
        AimDirection = Stick(input.Bits >> 4),
        DashDirection = Stick(input.Bits >> 20),
        MoveDirection = Stick(input.Bits >> 36),
    };

    private static ulong Bits(InputButton button, int place) => button.IsDown ? 1UL << place : 0;

    /// <summary>A stick's length is limited to 1: a longer one would make the player faster.</summary>
    private static ulong Bits(FixedVector2 stick)
    {
        var length = ((Fixed.Min(stick.Length, 1).Raw * LongestStick) + 32768) >> 16;
        if (length == 0) return 0;

        // A full turn is added, because division would round negative angles the other way.
        var angle = FixedMath.Atan2(stick.Y, stick.X).Raw << (2 * AngleBits);
        var steps = (angle + (FullTurn << AngleBits) + (FullTurn / 2)) / FullTurn;
        return ((ulong)length << AngleBits) | ((ulong)steps & ((1 << AngleBits) - 1));
    }

    private static FixedVector2 Stick(ulong bits)
    {
        var length = (long)(bits >> AngleBits) & LongestStick;
        if (length == 0) return default;

        var steps = (long)bits & ((1 << AngleBits) - 1);
        var angle = Fixed.FromRaw(((steps * FullTurn) + (1 << ((2 * AngleBits) - 1))) >> (2 * AngleBits));
        return new(Shorten(FixedMath.Cos(angle)), Shorten(FixedMath.Sin(angle)));

        // Rounds toward zero. Rounding down would make negative parts longer than positive ones.
        Fixed Shorten(Fixed part) => Fixed.FromRaw(part.Raw * length / LongestStick);
    }
}
