namespace Draskel.Accounts;

/// <summary>Something that can be had for nothing, for money, or for watching an advertisement.</summary>
public abstract class Product : Asset, IChecked
{
    public enum PriceKind { Free = 0, Resource = 1, Rewarded = 2 }
    public enum PurchaseKind { NonConsumable = 0, Consumable = 1 }

    /// <summary>Not used: products show the picture of their currency.</summary>
    [WithoutRule] public string Preview { get; init; } = "";

    public required string DisplayName { get; init; }
    [Allowed(1, 1000000)] public required int Amount { get; init; }
    public PriceKind PriceType { get; init; }
    public Cost Price { get; init; }

    /// <summary><c>NonConsumable</c>: each player can have it once.</summary>
    public PurchaseKind PurchaseType { get; init; } = PurchaseKind.Consumable;

    /// <summary>Seconds between two advertisements for the product.</summary>
    [Allowed(0, 100000000)] public int TimeBeforeEnableMin { get; init; }

    /// <summary>The id of the timer that runs until the next advertisement for the product.</summary>
    internal string TimerId => field ??= $"Product_{Name}";

    public virtual void Check(CheckReport report)
    {
        if (PriceType == PriceKind.Resource && Price.Amount <= 0) report.Problem(nameof(Price), "is missing. Write one, or make it free.");
        if (PriceType == PriceKind.Free && PurchaseType == PurchaseKind.Consumable)
            report.Problem(nameof(PurchaseType), "has to be NonConsumable for what is free: players could take it without end.");
        if (PriceType == PriceKind.Rewarded && TimeBeforeEnableMin <= 0)
            report.Problem(nameof(TimeBeforeEnableMin), "is missing: players could watch advertisements without end.");
        if (PriceType == PriceKind.Rewarded && PurchaseType == PurchaseKind.NonConsumable)
            report.Problem(nameof(PurchaseType), "can't be NonConsumable: advertisements pay again and again.");
    }

    internal abstract void OnPurchase(Wallet wallet);
}

/// <summary>A product that gives the player money of one currency.</summary>
[AssetFolder("products")]
public sealed class ProductCurrency : Product
{
    public ResourceType Resource { get; init; }

    internal override void OnPurchase(Wallet wallet) => wallet.GetResource(Resource)!.Add(Amount);

    public override void Check(CheckReport report)
    {
        base.Check(report);
        if (Resource is not (ResourceType.Gold or ResourceType.HardCurrency or ResourceType.Scraps)) report.Problem(nameof(Resource), "isn't money.");
        if (PriceType == PriceKind.Resource && Price.Currency == Resource) report.Problem(nameof(Price), $"is in {Resource}, which it brings. Ask for other money.");
    }
}
