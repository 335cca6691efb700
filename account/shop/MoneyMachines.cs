/*
 * Searches the game's prices for loops in which a player ends with at least the money he began
 * with. Trades turns each currency product and each shop item into exchanges with a rate, the
 * units received for one unit paid. Find first reports exchanges that return the same money, then
 * chains the others into ways of two or three steps and reports the best one that closes.
 */
namespace Draskel.Accounts;

/// Looks for prices by which players would earn from buying and selling, again and again.
internal static class MoneyMachines
{
    /// `Text`: what the player does, and what it brings.
    private sealed record Trade(Asset Asset, ResourceType From, ResourceType To, double Rate, string Text);

    /// One for each trinket that brings more than it costs. Of the ways through other money the best is enough: they share their prices.
    public static IEnumerable<ContentProblem> Find(GameContent content, Rulebook rules)
    {
        // Kept in an array because it is gone through twice below. A rate of exactly 1 is reported
        // too.
        Trade[] all = [.. Trades(rules)];
        foreach (var trade in all.Where(trade => trade.From == trade.To && trade.Rate >= 1))
        {
            yield return content.ProblemOf(trade.Asset, $"\"{nameof(TrinketConfig.ResourceAmount)}\"", $"{trade.Asset.Name}.{nameof(TrinketConfig.ResourceAmount)}",
                $"would pay whoever buys it: {trade.Text}. Write less, or raise its price in balancing/.");
        }

        // Rates multiply along a way, so only the best trade for each pair of currencies can
        // matter.
        Trade[] best = [.. all.Where(trade => trade.From != trade.To).GroupBy(trade => (trade.From, trade.To)).Select(same => same.MaxBy(trade => trade.Rate)!)];
        var ways = best.SelectMany(first => best.Where(next => next.From == first.To).Select(next => (Trade[])[first, next])).ToArray();
        // Adds the ways of three steps. A closed way of two gains nothing new here: no trade in
        // best leads back to its own currency, so a third step would leave the start again.
        ways = [.. ways, .. ways.SelectMany(way => best.Where(last => last.From == way[1].To).Select(last => (Trade[])[.. way, last]))];
        // Null if no way closes, since MaxBy returns null for an empty sequence of arrays.
        var earning = ways.Where(way => way[0].From == way[^1].To).MaxBy(Gain);
        if (earning == null || Gain(earning) < 1) yield break;
        var dearest = earning[0].Asset;
        yield return content.ProblemOf(dearest, $"\"{dearest.Name}\"", dearest.Name,
            $"is part of a way to earn without end: {string.Join("; ", earning.Select(trade => trade.Text))}. Raise one of these prices.");
    }

    /// <summary>
    /// What one unit of the first money becomes: 0.2 Scraps for a Gold, then 6 Gold for a Scrap,
    /// make 1.2.
    /// </summary>
    private static double Gain(Trade[] way) => way.Aggregate(1d, (gain, trade) => gain * trade.Rate);

    private static IEnumerable<Trade> Trades(Rulebook rules)
    {
        foreach (var product in rules.Assets.All.OfType<Product_Currency>().Where(product => product.priceType == Product.PriceType.Resource))
        {
            yield return new(product, product.price.Currency, product.resource, product.amount / (double)product.price.Amount,
                $"\"{product.Name}\" gives {product.amount} {product.resource} for {product.price.Amount} {product.price.Currency}");
        }

        // Items without a price are left out, which also keeps the divisions below from dividing
        // by zero.
        foreach (var item in rules.Items.Items.Where(item => item.IsDroppable && rules.Balancing.GetPriceShop(item) > 0))
        {
            var (price, scraps) = (rules.Balancing.GetPriceShop(item), rules.Catalogue.GetScrapPrice(rules.Catalogue.GetInventoryItem(item.Name)).Amount);
            // The cast keeps the fraction: 40 Scraps for 200 Gold are 0.2, where whole numbers
            // would give 0.
            yield return new(item, ResourceType.Gold, ResourceType.Scraps, scraps / (double)price, $"{item.Name} costs {price} Gold and is scrapped for {scraps} Scraps");
            if (item is TrinketConfig { ResourceType: var money, ResourceAmount: var worth })
                yield return new(item, ResourceType.Gold, money, worth / (double)price, $"{item.Name} costs {price} Gold and brings {worth} {money}");
        }
    }
}
