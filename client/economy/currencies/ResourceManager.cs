namespace Draskel.Client;

/// <summary>The player's money.</summary>
public sealed class ResourceManager : Manager<ResourceManager>
{
    /// <summary>Raised when an amount was added to a currency or taken from it. The number is the requested amount, and negative if it was spent.</summary>
    public static Notice<ResourceData, int> onStaticResourceChanged { get; } = new();

    /// <summary>A currency, its new amount and its old one. The same as <c>Resource.onResourceChanged</c>, for subscribers that come and go.</summary>
    public static Notice<Resource, int, int> onAmountChanged { get; } = new();

    /// <summary>The player can't pay a price in this currency.</summary>
    public static Notice<Resource> OnPaymentRefused { get; } = new();

    public Wallet Wallet { get; } = new(GameAssets.All);
    public Resource gold => Wallet.gold;
    public Resource hardCurrency => Wallet.hardCurrency;
    public Resource scraps => Wallet.scraps;
    public IReadOnlyList<Resource> resources => Wallet.resources;

    public bool CanBuy(Price price) => Wallet.CanBuy(price);
    public bool Buy(Price price) => Wallet.Buy(price);

    /// <summary>Shows the player which of the prices is too high.</summary>
    public void Refuse(params ReadOnlySpan<Price> prices)
    {
        foreach (var price in prices)
            if (!CanBuy(price) && Wallet.GetResource(price.resourceData) is { } resource) OnPaymentRefused.Raise(resource);
    }

    /// <summary>Shows the player that he has too few gems, how many are missing, and how to get some: raids hold none.</summary>
    public void RefuseGems(int price)
    {
        Refuse(new Price(hardCurrency.resourceData, price));
        var hasPass = BuildingsManager.Instance is { Buildings: { } home } && home.IsOpen(BuildingsManager.BuildingMissionBoardID);
        UIManager.Toast($"{price - hardCurrency.amount:N0} <sprite name=gems> more needed. The battle pass brings some{(hasPass ? "" : ", once it is open")}");
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        TrackingManager.OnContext.Subscribe(this, context =>
        {
            foreach (var resource in resources) context[$"CUR_{resource.resourceData.trackingId}_Current"] = resource.amount;
        });
        foreach (var resource in resources)
        {
            resource.onResourceChanged += (now, before) => onAmountChanged.Raise(resource, now, before);
            resource.Moved += Track;
        }
        Keep("gold", gold);
        Keep("hardCurrency", hardCurrency);
        Keep("scraps", scraps);
    }

    void Keep(string section, Resource resource) => SaveManager.Keep(this, section, resource.ToSave, saved =>
    {
        if (saved == null) resource.FromSave(new() { ["amount"] = 0 });
        else resource.FromSave(saved.AsObject());
    });

    static void Track(Resource resource, int asked, int applied)
    {
        var data = resource.resourceData;
        onStaticResourceChanged.Raise(data, asked);
        if (data.resourceType is not (ResourceType.Gold or ResourceType.Scraps)) return;
        Tracking.AddUserProperty($"HQ_{data.resourceType}_current", applied);
        if (asked >= 0) Tracking.AddUserProperty($"HQ_{data.resourceType}_collected", applied);
    }
}
