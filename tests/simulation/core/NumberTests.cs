/*
 * Pins the arithmetic that raids rest on, namely splitting amounts, fixed-point powers and timers,
 * with small cases at their edges.
 */
namespace Draskel.Simulation.Tests;

public sealed class NumberTests
{
    /// <summary>
    /// The steps come unsorted. 17 gives 10, then 5, then 1 twice; 13 gives 10, and the remaining 3
    /// is less than 5.
    /// </summary>
    [Theory]
    [InlineData(17, "1 10 5", "10 5 1 1")]
    [InlineData(13, "5 10", "10")]   // what no piece fits is left over
    public void An_amount_is_split_into_the_largest_pieces(int amount, string steps, string pieces)
    {
        using var raid = new Arena();
        Assert.Equal(
            pieces, string.Join(' ', FrameExtensions.Decompose(amount, [.. steps.Split(' ').Select(ushort.Parse)], 0, raid.Frame)));
    }

    [Theory]
    [InlineData(2, 300, 800)]
    [InlineData(0, 0, 100)]
    [InlineData(0, 200, 0)]
    [InlineData(4, 150, 800)]
    public void Powers_in_hundredths(int value, int exponent, int result) =>
        Assert.Equal(result, (FPMathExtensions.Pow(value, Fixed.Ratio(exponent, 100)) * 100).RoundToInt());

    /// <summary>
    /// Half a second is 30 ticks: the timer still runs after the 30th and has expired after one
    /// more.
    /// </summary>
    [Theory]
    [InlineData(0, 1)]   // no time at all is still a tick
    [InlineData(500, 30)]
    public void A_timer_rings_after_its_last_tick(int milliseconds, int ticks)
    {
        using var raid = new Arena();
        var timer = default(Timer);
        timer.SetFromTime(raid.Frame, Fixed.Ratio(milliseconds, 1000), scaled: false);
        Assert.False(timer.HasExpired(raid.Step(ticks).Frame));
        Assert.True(timer.HasExpired(raid.Step().Frame));
    }
}
