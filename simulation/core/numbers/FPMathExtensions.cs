namespace Draskel.Simulation;

public static class FPMathExtensions
{
    /// <summary>A value, raised by a percentage of itself.</summary>
    public static Fixed RaisedBy(this Fixed whole, Fixed percent) => whole + whole.Percent(percent);

    /// <summary>A percentage of a value.</summary>
    public static Fixed Percent(this Fixed whole, Fixed percent) => whole * percent / 100;

    /// <summary><c>exponent</c> must not be negative. If it has a fraction, <c>value</c> must not be negative either.</summary>
    public static Fixed Pow(Fixed value, Fixed exponent)
    {
        if (exponent == 0) return 1;
        if (value == 0) return 0;

        var result = Fixed.One;
        var power = value;
        for (var whole = exponent.ToInt(); whole > 0; whole >>= 1, power *= power)
        {
            if ((whole & 1) != 0) result *= power;
        }

        var fraction = exponent - Fixed.Floor(exponent);
        return fraction == 0 ? result : result * FixedMath.Exp(fraction * FixedMath.Ln(value));
    }
}
