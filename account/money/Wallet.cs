namespace Draskel.Accounts;

/// <summary>The player's currencies.</summary>
public sealed class Wallet
{
    public Wallet(AssetDatabase assets)
    {
        Resource Of(ResourceType type) => new(assets.All.OfType<ResourceData>().Single(data => data.ResourceType == type));
        Gold = Of(ResourceType.Gold);
        HardCurrency = Of(ResourceType.HardCurrency);
        Scraps = Of(ResourceType.Scraps);
        Resources = [Gold, HardCurrency, Scraps];
    }

    public Resource Gold { get; }
    public Resource HardCurrency { get; }
    public Resource Scraps { get; }
    public IReadOnlyList<Resource> Resources { get; }

    /// <summary>The player's money of this type. Null: the type is no currency but a kind of trinket, such as <c>Metal</c>.</summary>
    public Resource? GetResource(ResourceType type) => Resources.FirstOrDefault(resource => resource.ResourceData.ResourceType == type);
    public Resource? GetResource(ResourceData? data) => Resources.FirstOrDefault(resource => resource.ResourceData == data);

    public bool CanBuy(Cost cost) => CanBuy(PriceOf(cost));
    public bool CanBuy(Price price) => price.Amount == 0 || GetResource(price.ResourceData)?.CanRemove(price.Amount) == true;

    /// <summary>False: the player has less, and nothing is paid.</summary>
    public bool Buy(Price price) => price.Amount == 0 || GetResource(price.ResourceData)?.TryRemove(price.Amount) == true;

    public Price PriceOf(Cost cost) => new(GetResource(cost.Currency)?.ResourceData, cost.Amount);
}
