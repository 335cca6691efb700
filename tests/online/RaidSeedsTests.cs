namespace Draskel.Online.Tests;

public sealed class RaidSeedsTests
{
    /// <summary>A leader could look for a raid that he likes: he waits in each one until it counts as played, and leaves it for the next one. So he must not
    /// see more raids than a squad can play in that time.</summary>
    [Fact]
    public void Nobody_sees_more_raids_than_can_be_played()
    {
        var seeds = new RaidSeeds(static () => Guid.NewGuid().ToByteArray());
        var room = ("1", "leader");
        List<int> Sit(int minute) => [.. Enumerable.Range(0, 20).Select(half =>
        {
            var seed = seeds.Next(room, TimeSpan.FromMinutes(minute + (half / 2.1)));
            seeds.CountPlayed(room);
            return seed;
        })];

        var (first, later) = (Sit(0), Sit(11));
        Assert.Equal(4, first.Distinct().Count());
        Assert.Equal(4, first[..4].Distinct().Count());    // a squad that plays never has the same raid again
        Assert.Equal(4, later.Except(first).Count());
    }
}
