using System.Text.Json.Nodes;

namespace Draskel.Accounts;

/// <summary>Sells products. <c>showAd</c> shows an advertisement, and calls the given action when the player has seen it to its end. False: there is no
/// advertisement to show.</summary>
public sealed class Products(RuleContext rules, Wallet wallet, Timers timers, Func<Action, bool> showAd)
{
    private readonly HashSet<string> _purchased = [];

    /// <summary>The player has bought a product. Not raised for products that are paid with an advertisement.</summary>
    public event Action<Product>? OnPurchased;

    public IReadOnlyList<Product> All { get; } =
        [.. rules.Assets.All.OfType<Product>().OrderBy(product => product.PriceType != Product.PriceKind.Rewarded)];

    public Price PriceOf(Product product) => wallet.PriceOf(product.Price);

    public string GetPriceString(Product product) => product.PriceType switch
    {
        Product.PriceKind.Free => "Free",
        Product.PriceKind.Resource => $"{PriceOf(product)}",
        _ => "Call in a favor",
    };

    /// <summary>How long until the next advertisement for the product.</summary>
    public TimeSpan TimeBeforeEnable(Product product)
    {
        if (timers.Find(product.TimerId) is not { State: InternetTimer.StateTimer.OnGoing } timer) return TimeSpan.Zero;
        var left = timer.RemainingTime;
        return left > TimeSpan.Zero ? left : TimeSpan.Zero;
    }

    /// <summary>Whether the player has a product that he can have only once.</summary>
    public bool IsPurchased(Product product) => _purchased.Contains(product.Name);

    public bool TryPurchase(Product product)
    {
        if (IsPurchased(product)) return false;
        switch (product.PriceType)
        {
            case Product.PriceKind.Resource when !wallet.Buy(PriceOf(product)):
                return false;
            case Product.PriceKind.Rewarded:
                return TimeBeforeEnable(product) == TimeSpan.Zero && showAd(() => Reward(product));
        }

        if (product.PurchaseType == Product.PurchaseKind.NonConsumable) _purchased.Add(product.Name);
        product.OnPurchase(wallet);
        OnPurchased?.Invoke(product);
        return true;
    }

    public JsonArray ToSave() => new([.. _purchased.Select(static name => (JsonNode)name)]);

    public void FromSave(JsonNode? saved)
    {
        _purchased.Clear();
        foreach (var name in saved?.AsArray() ?? []) _purchased.Add((string)name!);
    }

    /// <summary>Gives the player a product for which he has watched an advertisement. If a second one began before the first was over, he gets nothing for
    /// it.</summary>
    private void Reward(Product product)
    {
        if (TimeBeforeEnable(product) > TimeSpan.Zero) return;
        timers.Create(TimeSpan.FromSeconds(product.TimeBeforeEnableMin), product.TimerId).StartTimer();
        product.OnPurchase(wallet);
    }
}
