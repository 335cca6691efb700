namespace Draskel.Online.Tests;

public sealed class PlayerFateStoreTests
{
    /// <summary>A player whose connection broke may ask the relay up to a week later what his raid has left him.</summary>
    [Theory]
    [InlineData(6, 0, true)]
    [InlineData(8, 0, false)]
    [InlineData(0, 8, true)]
    [InlineData(0, 9, false)]    // made-up players can't fill the memory
    public void A_relay_knows_for_days_what_its_raids_have_left_their_players(int days, int crowd, bool isKnown)
    {
        var fates = new PlayerFateStore(most: 9);
        for (var i = 0; i < 20; i++) fates.Keep("raid", "Ann", [1], TimeSpan.Zero);
        for (var i = 0; i < crowd; i++) fates.Keep("raid", $"{i}", [2], TimeSpan.FromHours(1));
        if (days > 0) fates.Keep("another raid", "Ann", [3], TimeSpan.FromDays(days));
        Assert.Equal(isKnown ? [1] : null, fates.Of("raid", "Ann"));
    }
}
