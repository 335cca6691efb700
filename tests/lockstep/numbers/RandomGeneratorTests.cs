/*
 * Checks the bounds and the spread of random draws, and whether a draw between equal bounds
 * changes the generator's `State`.
 */
namespace Draskel.Lockstep.Tests;

public class RandomGeneratorTests
{
    [Fact]
    public void Draws_stay_in_their_bounds_and_reach_them()
    {
        var random = new RandomGenerator(0);
        var seen = new int[4];
        for (var i = 0; i < 40_000; i++)
        {
            Assert.InRange(random.Next().Raw, 0, 65535);
            Assert.InRange(random.Next(-1, Fixed.Half).Raw, -65536, 32767);
            // The width of this range, 2^32 - 1, doesn't fit an `int`.
            Assert.InRange(random.Next(int.MinValue, int.MaxValue), int.MinValue, int.MaxValue - 1);
            seen[random.Next(-2, 2) + 2]++;
        }
        // Each of the four values is expected 10,000 times, and the fixed seed makes the counts
        // repeat.
        Assert.All(seen, count => Assert.InRange(count, 9_500, 10_500));
    }

    [Fact]
    public void Equal_bounds_cost_a_draw_only_for_fractions()
    {
        var random = new RandomGenerator(7);
        Assert.Equal(5, random.Next(5, 5));
        Assert.Equal(7UL, random.State);
        Assert.Equal(Fixed.Half, random.Next(Fixed.Half, Fixed.Half));
        Assert.NotEqual(7UL, random.State);
    }
}
