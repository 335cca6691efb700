namespace Draskel.Accounts;

/// <summary>Something that can be had for nothing, for money, or for watching an advertisement.</summary>
public abstract class Product : Asset, IChecked
{
    public enum PriceType { Free = 0, Resource = 1, Rewarded = 2 }
    public enum PurchaseType { NonConsumable = 0, Consumable = 1 }

    /// <summary>Not used: products show the picture of their currency.</summary>
    [WithoutRule] public string preview { get; init; } = "";

    public required string displayName { get; init; }
    [Allowed(1, 1000000)] public required int amount { get; init; }
    public PriceType priceType { get; init; }
    public Cost price { get; init; }

    /// <summary><c>NonConsumable</c>: each player can have it once.</summary>
    public PurchaseType purchaseType { get; init; } = PurchaseType.Consumable;

    /// <summary>Seconds between two advertisements for the product.</summary>
    [Allowed(0, 100000000)] public int timeBeforeEnableMin { get; init; }

    /// <summary>The id of the timer that runs until the next advertisement for the product.</summary>
    internal string TimerId => field ??= $"Product_{Name}";

    public virtual void Check(CheckReport report)
    {
        if (priceType == PriceType.Resource && price.Amount <= 0) report.Problem(nameof(price), "is missing. Write one, or make it free.");
        if (priceType == PriceType.Free && purchaseType == PurchaseType.Consumable)
            report.Problem(nameof(purchaseType), "has to be NonConsumable for what is free: players could take it without end.");
        if (priceType == PriceType.Rewarded && timeBeforeEnableMin <= 0)
            report.Problem(nameof(timeBeforeEnableMin), "is missing: players could watch advertisements without end.");
        if (priceType == PriceType.Rewarded && purchaseType == PurchaseType.NonConsumable)
            report.Problem(nameof(purchaseType), "can't be NonConsumable: advertisements pay again and again.");
    }

    internal abstract void OnPurchase(Wallet wallet);
}

/// <summary>A product that gives the player money of one currency.</summary>
[AssetFolder("products")]
public sealed class Product_Currency : Product
{
    public ResourceType resource { get; init; }

    internal override void OnPurchase(Wallet wallet) => wallet.GetResource(resource)!.Add(amount);

    public override void Check(CheckReport report)
    {
        base.Check(report);
        if (resource is not (ResourceType.Gold or ResourceType.HardCurrency or ResourceType.Scraps)) report.Problem(nameof(resource), "isn't money.");
        if (priceType == PriceType.Resource && price.Currency == resource) report.Problem(nameof(price), $"is in {resource}, which it brings. Ask for other money.");
    }
}
