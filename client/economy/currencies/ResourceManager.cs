namespace Draskel.Client;

/// <summary>The player's money.</summary>
public sealed class ResourceManager : Manager<ResourceManager>
{
    /// <summary>Raised when an amount was added to a currency or taken from it. The number is the requested amount, and negative if it was spent.</summary>
    public static Notice<ResourceData, int> OnStaticResourceChanged { get; } = new();

    /// <summary>A currency, its new amount and its old one. The same as <c>Resource.Changed</c>, for subscribers that come and go.</summary>
    public static Notice<Resource, int, int> OnAmountChanged { get; } = new();

    /// <summary>The player can't pay a price in this currency.</summary>
    public static Notice<Resource> OnPaymentRefused { get; } = new();

    public Wallet Wallet { get; } = new(GameAssets.All);
    public Resource Gold => Wallet.Gold;
    public Resource HardCurrency => Wallet.HardCurrency;
    public Resource Scraps => Wallet.Scraps;
    public IReadOnlyList<Resource> Resources => Wallet.Resources;

    public bool CanBuy(Price price) => Wallet.CanBuy(price);
    public bool Buy(Price price) => Wallet.Buy(price);

    /// <summary>Shows the player which of the prices is too high.</summary>
    public void Refuse(params ReadOnlySpan<Price> prices)
    {
        foreach (var price in prices)
            if (!CanBuy(price) && Wallet.GetResource(price.ResourceData) is { } resource) OnPaymentRefused.Raise(resource);
    }

    /// <summary>Shows the player that he has too few gems, how many are missing, and how to get some: raids hold none.</summary>
    public void RefuseGems(int price)
    {
        Refuse(new Price(HardCurrency.ResourceData, price));
        var hasPass = BuildingsManager.Instance is { Buildings: { } home } && home.IsOpen(BuildingsManager.BuildingMissionBoardId);
        UIManager.Toast($"{price - HardCurrency.Amount:N0} <sprite name=gems> more needed. The battle pass brings some{(hasPass ? "" : ", once it is open")}");
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        TrackingManager.OnContext.Subscribe(this, context =>
        {
            foreach (var resource in Resources) context[$"CUR_{resource.ResourceData.TrackingId}_Current"] = resource.Amount;
        });
        foreach (var resource in Resources)
        {
            resource.Changed += (now, before) => OnAmountChanged.Raise(resource, now, before);
            resource.Moved += Track;
        }
        Keep("gold", Gold);
        Keep("hardCurrency", HardCurrency);
        Keep("scraps", Scraps);
    }

    private void Keep(string section, Resource resource) => SaveManager.Keep(this, section, resource.ToSave, saved =>
    {
        if (saved == null) resource.FromSave(new() { ["amount"] = 0 });
        else resource.FromSave(saved.AsObject());
    });

    private static void Track(Resource resource, int asked, int applied)
    {
        var data = resource.ResourceData;
        OnStaticResourceChanged.Raise(data, asked);
        if (data.ResourceType is not (ResourceType.Gold or ResourceType.Scraps)) return;
        Tracking.AddUserProperty($"HQ_{data.ResourceType}_current", applied);
        if (asked >= 0) Tracking.AddUserProperty($"HQ_{data.ResourceType}_collected", applied);
    }
}
