namespace Draskel.Client.Tests;

public sealed class RatingTests : SocialTest
{
    [Theory]
    [InlineData(99, "Bronze", "Silver")]
    [InlineData(100, "Silver", "Gold")]
    [InlineData(5000, "Diamond", "Diamond")]
    public async Task A_rating_has_a_rank_and_one_to_reach(int rating, string rank, string next)
    {
        await Ann.Rating.AddOrRemoveELO(rating);
        Assert.Equal((rank, next), (Ann.Rating.CurrentEloTier!.tier, Ann.Rating.NextEloTier!.tier));
    }

    [Fact]
    public async Task Only_what_the_server_has_taken_changes_the_rating()
    {
        var heard = new List<(int, int)>();
        Ann.Notices.OnELOChanged.Subscribe(this, (before, after) => heard.Add((before, after)));
        await Ann.Rating.AddOrRemoveELO(20);
        Backend.Failures["Call"] = new Online.BackendError(403, "Not now.");
        Assert.False(await Ann.Rating.AddOrRemoveELO(20));
        Backend.Failures.Clear();
        await Ann.Rating.AddOrRemoveELO(-30);
        Assert.Equal([(0, 20), (20, 0)], heard);
        Assert.Equal(["Not now."], Faults());
    }
}
