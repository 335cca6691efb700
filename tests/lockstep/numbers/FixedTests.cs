/*
 * Pins down how fixed-point values with 16 fraction bits are read, printed, multiplied, divided
 * and rounded, mostly by comparing raw values.
 */
namespace Draskel.Lockstep.Tests;

public class FixedTests
{
    /// <summary>
    /// Digits beyond the raw unit are cut toward zero: 0.1 * 65536 is 6553.6 and becomes 6553.
    /// Printing gives a short text that is cut to the same raw value again, so 65535 needs five
    /// digits: 0.9999 would give 65529.
    /// </summary>
    [Theory]
    [InlineData("0.1", 6553, "0.1")]
    [InlineData("1.2", 78643, "1.2")]
    [InlineData("-1.2", -78643, "-1.2")]
    [InlineData("-0.5", -32768, "-0.5")]
    [InlineData("007.00", 7 << 16, "7")]
    [InlineData("0.00001", 0, "0")]
    [InlineData("0.99999999999999999999", 65535, "0.99999")]
    [InlineData("140737488355327", 140737488355327L << 16, "140737488355327")]
    public void Decimal_text_is_cut_and_comes_back_short(string text, long raw, string printed)
    {
        Assert.Equal(raw, Fixed.Parse(text).Raw);
        Assert.Equal(printed, Fixed.FromRaw(raw).ToString());
    }

    [Theory]
    [InlineData("")]
    [InlineData("-")]
    [InlineData(".5")]
    [InlineData("1.")]
    [InlineData("1,5")]
    [InlineData("1e3")]
    [InlineData(" 1")]
    [InlineData("1.2.3")]
    [InlineData("140737488355328")]
    public void Other_text_is_refused(string text) => Assert.Throws<FormatException>(() => Fixed.Parse(text));

    [Fact]
    public void Every_fraction_survives_its_own_text()
    {
        // The range goes past one whole on both sides of zero, so it has each of the 65536
        // fractions with either sign.
        for (var raw = -70000L; raw < 70000; raw++) Assert.Equal(raw, Fixed.Parse(Fixed.FromRaw(raw).ToString()).Raw);
        Assert.Equal("-140737488355328", Fixed.MinValue.ToString());
    }

    [Fact]
    public void Products_round_down_and_quotients_toward_zero()
    {
        var third = Fixed.Ratio(-1, 3);
        Assert.Equal(-21845, third.Raw);
        // -21845 halved is -10922.5: the product goes down to -10923, the quotients below go to
        // -10922.
        Assert.Equal(-10923, (third * Fixed.Half).Raw);
        Assert.Equal(-10922, (third / 2).Raw);
        Assert.Equal(-10922, (third / Fixed.FromRaw(2 << 16)).Raw);
        Assert.Throws<DivideByZeroException>(() => third / Fixed.Zero);
    }

    /// <summary>
    /// `ToInt` goes down and `RoundToInt` takes halves up, so -2.5 gives -3 and -2.
    /// </summary>
    [Theory]
    [InlineData("2.5", 2, 3, "2", "3")]
    [InlineData("-2.5", -3, -2, "-3", "-2")]
    [InlineData("-2.7", -3, -3, "-3", "-2")]
    [InlineData("4", 4, 4, "4", "4")]
    public void Whole_numbers(string text, int whole, int nearest, string floor, string ceil)
    {
        var value = Fixed.Parse(text);
        Assert.Equal((whole, nearest), (value.ToInt(), value.RoundToInt()));
        Assert.Equal((floor, ceil), (Fixed.Floor(value).ToString(), Fixed.Ceil(value).ToString()));
    }
}
