namespace Draskel.Accounts.Tests;

public class MoneyTests
{
    private readonly Wallet _wallet = new(GameData.Rules().Assets);

    [Theory]
    [InlineData(9_999_900, 500, 9_999_999, 99)]
    [InlineData(100, 50, 150, 50)]
    [InlineData(10_000_099, 5, 9_999_999, -100)]   // a save may hold more than anybody can earn
    public void Nobody_earns_more_than_there_is_room_for(int had, int earned, int has, int applied)
    {
        var moves = new List<(int, int)>();
        _wallet.gold.Set(had);
        _wallet.gold.Moved += (_, asked, came) => moves.Add((asked, came));

        _wallet.gold.Add(earned);

        Assert.Equal(has, _wallet.gold.amount);
        Assert.Equal([(earned, applied)], moves);
    }

    [Fact]
    public void Paying_takes_all_or_nothing()
    {
        _wallet.gold.Set(100);

        Assert.False(_wallet.Buy(new(_wallet.gold.resourceData, 101)));
        Assert.Equal(100, _wallet.gold.amount);
        Assert.True(_wallet.Buy(new(_wallet.gold.resourceData, 100)));
        Assert.Equal(0, _wallet.gold.amount);
    }

    [Theory]
    [InlineData(250, Price.CurrentAmountFormat.SLASH, "<sprite name=\"gold\"> 100/100")]
    [InlineData(40, Price.CurrentAmountFormat.SLASH, "<sprite name=\"gold\"> 40/100")]
    [InlineData(40, Price.CurrentAmountFormat.PARENTHESIS, "<sprite name=\"gold\"> 100(40)")]
    [InlineData(40, Price.CurrentAmountFormat.NONE, "<sprite name=\"gold\"> 100")]
    public void A_price_can_tell_what_the_player_has(int has, Price.CurrentAmountFormat format, string text)
    {
        _wallet.gold.Set(has);
        Assert.Equal(text, new Price(_wallet.gold.resourceData, 100).ToString(format, _wallet));
    }
}
