/*
 * Buys three products through one Products object: gold for gems, a gift sold only once, and gems
 * for an advertisement. The first two are settled within TryPurchase, but the advertisement pays
 * only when the test calls the action kept in _seen.
 */
using System.Text.Json.Nodes;

namespace Draskel.Accounts.Tests;

public class ProductTests
{
    private readonly HomePlayer _player = new();
    private Action? _seen;
    private bool _isOnline = true;

    /// <summary>
    /// Made at the first use and then kept for the whole test. While _isOnline is false the
    /// callback returns false, which makes the purchase fail.
    /// </summary>
    private Products Products => field ??= new(_player.Rules, _player.Progress.Wallet, _player.Timers, seen =>
    {
        if (_isOnline) _seen = seen;
        return _isOnline;
    });

    private Product Find(string name) => Products.All.Single(product => product.Name == name);

    [Fact]
    public void Gems_buy_gold_as_long_as_there_are_enough()
    {
        // The first purchase takes 10 gems, and the 9 that are left don't pay for a second.
        _player.Progress.Wallet.HardCurrency.Set(19);

        Assert.True(Products.TryPurchase(Find("gold_for_gems")));
        Assert.False(Products.TryPurchase(Find("gold_for_gems")));

        Assert.Equal((200, 9), (_player.Gold.Amount, _player.Progress.Wallet.HardCurrency.Amount));
    }

    [Fact]
    public void What_there_is_only_once_is_sold_once_also_after_a_restart()
    {
        var gift = new ProductCurrency
        {
            Name = "welcome", DisplayName = "Welcome", Amount = 50, Resource = ResourceType.Gold, PurchaseType = Product.PurchaseKind.NonConsumable,
        };
        Assert.True(Products.TryPurchase(gift));
        Assert.False(Products.TryPurchase(gift));

        Products.FromSave(JsonNode.Parse(Products.ToSave().ToJsonString()));
        Assert.False(Products.TryPurchase(gift));
        Assert.Equal(50, _player.Gold.Amount);
    }

    /// <summary>A player who comes every evening, sometimes a little earlier, gets the gems each time. Neither a second advertisement nor a restart brings
    /// them sooner.</summary>
    [Fact]
    public void An_advertisement_pays_once_an_evening()
    {
        var gems = _player.Progress.Wallet.HardCurrency;
        var ad = Find("gems_for_ad");
        _isOnline = false;
        Assert.False(Products.TryPurchase(ad));

        _isOnline = true;
        Assert.True(Products.TryPurchase(ad));
        Assert.Equal(0, gems.Amount);
        _seen!();
        // The second call must add nothing: the gems stay at 2.
        _seen();
        Assert.Equal((2, TimeSpan.FromHours(20)), (gems.Amount, Products.TimeBeforeEnable(ad)));

        // Twenty hours are 72,000 seconds, so 400 are left after this absence and the 401 below
        // just exceed them.
        _player.Restart(secondsAway: 71_600);
        Assert.False(Products.TryPurchase(ad));
        _player.Wait(401);
        Assert.True(Products.TryPurchase(ad));
    }
}
