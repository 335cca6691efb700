namespace Draskel.Accounts.Tests;

/// <summary>Tries the game's deals, alone and in pairs. None of them may make money from nothing.</summary>
public class MoneyMachineTests
{
    /// <summary>A deal, and what it changes. <c>Takes</c>: the item that the player gives away. <c>Leaves</c>: the item that he gets. Null: no item.
    /// <c>Change</c>: how much gold, gems and scraps he gets. Negative: he pays.</summary>
    private sealed record Deal(string Name, string? Takes, string? Leaves, int[] Change);

    private readonly HomePlayer _player = new();

    private Wallet Wallet => _player.Progress.Wallet;
    private IEnumerable<ItemConfig> Sold => _player.Rules.Items.Items.Where(item => item.IsDroppable && !item.IsFree && _player.Rules.Balancing.GetPriceShop(item) > 0);

    private Deal Try(string name, string? takes, string? leaves, Action deal)
    {
        foreach (var resource in Wallet.Resources) resource.Set(100_000);
        deal();
        return new(name, takes, leaves, [.. Wallet.Resources.Select(resource => resource.Amount - 100_000)]);
    }

    private IEnumerable<Deal> AllDeals()
    {
        var items = _player.Rules.Catalogue;
        var stash = _player.Belongings.Stash;
        foreach (var item in Sold)
        {
            var thing = items.GetInventoryItem(item.Name);
            yield return Try($"buy {item.Name}", null, item.Name, () => Wallet.Buy(_player.Shop.GetPriceShop(thing)));
            yield return Try($"scrap {item.Name}", item.Name, null, () => Wallet.Scraps.Add(items.GetScrapPrice(thing).Amount));
            if (item is TrinketConfig) yield return Try($"sell {item.Name}", item.Name, null, () => stash.AddInventoryItems([thing]));
        }

        var products = new Products(_player.Rules, Wallet, _player.Timers, _ => false);
        foreach (var product in products.All.Where(product => product.PriceType != Product.PriceKind.Rewarded))
            yield return Try(product.Name, null, null, () => products.TryPurchase(product));

        // What was lost in a raid comes back for gems.
        foreach (var item in Sold.Where(item => LoadoutSlot.For(item.ItemType).Any()))
        {
            var gems = _player.Rules.Balancing.GetConvertValue(ResourceType.Gold, _player.Rules.Balancing.GetPriceShop(item), ResourceType.HardCurrency)!.Value;
            if (gems > 0) yield return Try($"get {item.Name} back", null, item.Name, () => Wallet.HardCurrency.TryRemove(gems));
        }
    }

    /// <summary>How money changes by each deal that takes no item, alone and together with each deal that can follow it.</summary>
    private int[][] AllWays()
    {
        Deal[] deals = [.. AllDeals()];
        Deal[] first = [.. deals.Where(deal => deal.Takes == null)];
        return
        [
            .. first.Select(deal => deal.Change),
            .. first.SelectMany(deal => deals.Where(next => next.Takes == deal.Leaves || next.Takes == null).Select(next => Sum(deal.Change, next.Change))),
        ];
    }

    private static int[] Sum(int[] one, int[] other) => [.. one.Zip(other, (first, second) => first + second)];

    [Fact]
    public void No_deal_and_no_two_of_them_make_money_from_nothing()
    {
        var ways = AllWays();
        Assert.True(ways.Length > 1000);
        Assert.All(ways, changes => Assert.Contains(changes, change => change < 0));
    }

    /// <summary>Money never becomes more, however often it is changed into other currencies and back.</summary>
    [Fact]
    public void No_money_grows_on_its_way_through_the_others()
    {
        var rates = new double[3, 3];
        foreach (var changes in AllWays())
        {
            var paid = Array.FindIndex(changes, change => change < 0);
            var won = Array.FindIndex(changes, change => change > 0);
            if (won < 0 || changes.Count(change => change < 0) != 1) continue;
            rates[paid, won] = Math.Max(rates[paid, won], changes[won] / (double)-changes[paid]);
        }

        Assert.True(rates[1, 0] > 0, "gems buy gold");
        for (var through = 0; through < 3; through++)
        {
            for (var from = 0; from < 3; from++)
            {
                for (var to = 0; to < 3; to++) rates[from, to] = Math.Max(rates[from, to], rates[from, through] * rates[through, to]);
            }
        }

        Assert.All(Enumerable.Range(0, 3), money => Assert.True(rates[money, money] < 1, $"{Wallet.Resources[money].ResourceData.Name}: {rates[money, money]}"));
    }
}
