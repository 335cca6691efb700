namespace Draskel.Lockstep.Tests;

/// <summary>Compares the integer formulas with exact roots, and with the runtime's floating-point functions.</summary>
public class FixedMathTests
{
    private static readonly Random Dice = new(1);

    [Fact]
    public void Roots_are_exact()
    {
        for (var i = 0; i < 200_000; i++)
        {
            // The exponent runs from 1 to 32, so small roots come up as well as large ones, and
            // the square of at most 2^32 - 1 still fits a `ulong`.
            var root = (ulong)Dice.NextInt64(1L << Dice.Next(1, 33));
            var square = root * root;
            Assert.Equal(root, FixedMath.WholeSqrt(square));
            if (square > 0) Assert.Equal(root - 1, FixedMath.WholeSqrt(square - 1));
        }
        Assert.Equal(uint.MaxValue, FixedMath.WholeSqrt(ulong.MaxValue));
        Assert.Equal(Fixed.Parse("1.41421"), FixedMath.Sqrt(2));
        Assert.Equal(11863283, FixedMath.Sqrt(Fixed.MaxValue).Raw >> 16);
    }

    [Theory]
    [InlineData("sin", -5000, 5000)]
    [InlineData("cos", -5000, 5000)]
    [InlineData("exp", -12, 9)]
    [InlineData("ln", 0, 100000)]
    public void Functions_are_right_to_the_last_unit(string name, int from, int to)
    {
        for (var i = 0; i < 100_000; i++)
        {
            // The added raw unit keeps `Ln` from getting zero.
            var x = Fixed.FromRaw(Dice.NextInt64(((long)from << 16) + 1, (long)to << 16));
            var (actual, expected) = name switch
            {
                "sin" => (FixedMath.Sin(x), Math.Sin(x.ToDouble())),
                "cos" => (FixedMath.Cos(x), Math.Cos(x.ToDouble())),
                "exp" => (FixedMath.Exp(x), Math.Exp(x.ToDouble())),
                _ => (FixedMath.Ln(x), Math.Log(x.ToDouble())),
            };
            // The margin is 0.6 of a raw unit, plus a share for large results: at exp(9), about
            // 8103, that share is 8.1e-5, or some five units.
            Assert.Equal(expected, actual.ToDouble(), 0.6 / 65536 + expected * 1e-8);
        }
    }

    [Fact]
    public void Atan2_covers_the_full_circle()
    {
        for (var i = 0; i < 100_000; i++)
        {
            var scale = 1L << Dice.Next(8, 60);
            var (y, x) = (Fixed.FromRaw(Dice.NextInt64(-scale, scale)), Fixed.FromRaw(Dice.NextInt64(-scale, scale)));
            Assert.Equal(Math.Atan2(y.ToDouble(), x.ToDouble()), FixedMath.Atan2(y, x).ToDouble(), 0.6 / 65536);
        }
        Assert.Equal(Fixed.Zero, FixedMath.Atan2(0, 0));
        Assert.Equal(Fixed.Pi.Raw, FixedMath.Atan2(0, -1).Raw);
    }
}

internal static class Doubles
{
    public static double ToDouble(this Fixed value) => value.Raw / 65536.0;
}
