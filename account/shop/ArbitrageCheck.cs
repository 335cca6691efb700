namespace Draskel.Accounts;

/// <summary>Finds prices with which players could earn without end, by buying and selling the same things again and again.</summary>
internal sealed class ArbitrageCheck
{
    private readonly GameContent _content;
    private readonly Trade[] _all;

    /// <summary>For each pair of different currencies, the trade that gives the most of the second for the first. Only these trades are checked for ways to
    /// earn with several currencies, so that one wrong price is reported once.</summary>
    private readonly Trade[] _best;

    public ArbitrageCheck(GameContent content, RuleContext rules)
    {
        _content = content;
        _all = [.. ProductsOf(rules), .. ItemsOf(rules)];
        var exchanges = _all.Where(trade => trade.From != trade.To).GroupBy(trade => (trade.From, trade.To));
        _best = [.. exchanges.Select(same => same.MaxBy(trade => trade.Rate)!)];
    }

    /// <summary><c>Text</c>: what the player does, and what it brings.</summary>
    private sealed record Trade(Asset Asset, ResourceType From, ResourceType To, double Rate, string Text);

    public IEnumerable<ContentProblem> Find() => [.. FindDearTrinkets(), .. FindWayBack(), .. FindCheapScraps()];

    private static IEnumerable<Trade> ProductsOf(RuleContext rules) =>
        from product in rules.Assets.All.OfType<ProductCurrency>()
        where product.PriceType == Product.PriceKind.Resource
        select new Trade(product, product.Price.Currency, product.Resource, product.Amount / (double)product.Price.Amount,
            $"\"{product.Name}\" gives {product.Amount} {product.Resource} for {product.Price.Amount} {product.Price.Currency}");

    private static IEnumerable<Trade> ItemsOf(RuleContext rules)
    {
        foreach (var item in rules.Items.Items.Where(item => item.IsDroppable && rules.Balancing.GetPriceShop(item) > 0))
        {
            var price = rules.Balancing.GetPriceShop(item);
            var scraps = rules.Catalogue.GetScrapPrice(rules.Catalogue.GetInventoryItem(item.Name)).Amount;
            yield return new(item, ResourceType.Gold, ResourceType.Scraps, scraps / (double)price, $"{item.Name} costs {price} Gold and is scrapped for {scraps} Scraps");
            if (item is TrinketConfig { ResourceAmount: var worth })
                yield return new(item, ResourceType.Gold, ResourceType.Gold, worth / (double)price, $"{item.Name} costs {price} Gold and brings {worth}");
        }
    }

    private IEnumerable<ContentProblem> FindDearTrinkets() =>
        from trade in _all
        where trade.From == trade.To && trade.Rate >= 1
        select _content.ProblemOf(trade.Asset, $"\"{nameof(TrinketConfig.ResourceAmount)}\"", $"{trade.Asset.Name}.{nameof(TrinketConfig.ResourceAmount)}",
            $"would pay whoever buys it: {trade.Text}. Write less, or raise its price in balancing/.");

    /// <summary>Finds exchanges after which the player has at least as much money as before. He changes one currency into another and back, or goes through all
    /// three currencies.</summary>
    private IEnumerable<ContentProblem> FindWayBack()
    {
        var two = _best.SelectMany(first => _best.Where(next => next.From == first.To).Select(next => (Trade[])[first, next])).ToArray();
        var three = two.SelectMany(way => _best.Where(last => last.From == way[1].To).Select(last => (Trade[])[.. way, last]));
        if (two.Concat(three).Where(way => way[0].From == way[^1].To).MaxBy(Gain) is not { } way || Gain(way) < 1) yield break;
        var asset = way[0].Asset;
        yield return _content.ProblemOf(asset, $"\"{asset.Name}\"", asset.Name,
            $"is part of a way to earn without end: {string.Join("; ", way.Select(trade => trade.Text))}. Raise one of these prices.");

        static double Gain(Trade[] way) => way.Aggregate(1d, (gain, trade) => gain * trade.Rate);
    }

    /// <summary>Finds an item that makes scraps too cheap. Players can buy scraps with gems. They can also buy gold with gems, buy an item with the gold, and
    /// scrap the item: this second way has to bring less.</summary>
    private IEnumerable<ContentProblem> FindCheapScraps()
    {
        var gold = RateOf(ResourceType.HardCurrency, ResourceType.Gold);
        var scraps = RateOf(ResourceType.HardCurrency, ResourceType.Scraps);
        var item = Array.Find(_best, trade => trade.Asset is ItemConfig);
        if (item == null || scraps == 0 || item.Rate * gold < scraps) yield break;
        yield return _content.ProblemOf(item.Asset, $"\"{item.Asset.Name}\"", item.Asset.Name,
            $"would pay whoever buys and scraps it: {item.Text}, and products/ sells them dearer. Raise its PriceShop in balancing/, or lower its ScrapValue.");
    }

    private double RateOf(ResourceType from, ResourceType to) => Array.Find(_best, trade => (trade.From, trade.To) == (from, to))?.Rate ?? 0;
}
