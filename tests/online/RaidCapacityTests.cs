namespace Draskel.Online.Tests;

public sealed class RaidCapacityTests
{
    /// <summary>The relay runs on two cores, and has run for some minutes. <c>used</c>: how many seconds of processor time the raids have taken in each
    /// minute.</summary>
    [Theory]
    [InlineData(0, 0, 0, 220)]
    [InlineData(40, 40, 60, 80)]
    [InlineData(200, 200, 60, 400)]
    [InlineData(100, 10, 60, 220)]    // most have yet to begin
    [InlineData(3, 3, 60, 220)]       // the program's other work counts for too much
    public void As_many_raids_are_let_in_as_the_machine_can_carry(int raids, int begun, int used, int most)
    {
        var now = TimeSpan.Zero;
        var costs = new RaidCapacity(cores: 2, () => now * used / 60);
        for (; now <= TimeSpan.FromMinutes(5); now += TimeSpan.FromSeconds(3)) costs.Measure(raids, begun, now);
        Assert.Equal((true, false), (costs.Allow(most), costs.Allow(most + 1)));
    }
}
