/*
 * Checks the limits of a wallet and the text of prices. Each case gets its own Wallet, sets the
 * gold directly and then earns, pays or prints.
 */
namespace Draskel.Accounts.Tests;

public class MoneyTests
{
    private readonly Wallet _wallet = new(GameData.Rules().Assets);

    /// <summary>
    /// Gold stops at 9,999,999. From 9,999,900, earning 500 brings only 99. From 10,000,099,
    /// earning 5 lowers it to the limit, which is a change of -100.
    /// </summary>
    [Theory]
    [InlineData(9_999_900, 500, 9_999_999, 99)]
    [InlineData(100, 50, 150, 50)]
    [InlineData(10_000_099, 5, 9_999_999, -100)]   // a save may hold more than anybody can earn
    public void Nobody_earns_more_than_there_is_room_for(int had, int earned, int has, int applied)
    {
        var moves = new List<(int, int)>();
        _wallet.Gold.Set(had);
        // Subscribed after Set, so that only the earning is recorded: what was asked for and what
        // was really added.
        _wallet.Gold.Moved += (_, asked, came) => moves.Add((asked, came));

        _wallet.Gold.Add(earned);

        Assert.Equal(has, _wallet.Gold.Amount);
        Assert.Equal([(earned, applied)], moves);
    }

    [Fact]
    public void Paying_takes_all_or_nothing()
    {
        _wallet.Gold.Set(100);

        Assert.False(_wallet.Buy(new(_wallet.Gold.ResourceData, 101)));
        Assert.Equal(100, _wallet.Gold.Amount);
        Assert.True(_wallet.Buy(new(_wallet.Gold.ResourceData, 100)));
        Assert.Equal(0, _wallet.Gold.Amount);
    }

    /// <summary>
    /// With a slash, the amount shown stops at the price: 250 gold reads 100/100.
    /// </summary>
    [Theory]
    [InlineData(250, Price.CurrentAmountFormat.Slash, "<sprite name=\"gold\"> 100/100")]
    [InlineData(40, Price.CurrentAmountFormat.Slash, "<sprite name=\"gold\"> 40/100")]
    [InlineData(40, Price.CurrentAmountFormat.Parenthesis, "<sprite name=\"gold\"> 100(40)")]
    [InlineData(40, Price.CurrentAmountFormat.None, "<sprite name=\"gold\"> 100")]
    public void A_price_can_tell_what_the_player_has(int has, Price.CurrentAmountFormat format, string text)
    {
        _wallet.Gold.Set(has);
        Assert.Equal(text, new Price(_wallet.Gold.ResourceData, 100).ToString(format, _wallet));
    }
}
