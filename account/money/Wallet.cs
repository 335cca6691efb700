namespace Draskel.Accounts;

/// <summary>The player's currencies.</summary>
public sealed class Wallet
{
    public Wallet(AssetDatabase assets)
    {
        Resource Of(ResourceType type) => new(assets.All.OfType<ResourceData>().Single(data => data.resourceType == type));
        gold = Of(ResourceType.Gold);
        hardCurrency = Of(ResourceType.HardCurrency);
        scraps = Of(ResourceType.Scraps);
        resources = [gold, hardCurrency, scraps];
    }

    public Resource gold { get; }
    public Resource hardCurrency { get; }
    public Resource scraps { get; }
    public IReadOnlyList<Resource> resources { get; }

    /// <summary>The player's money of this type. Null: the type is no currency but a kind of trinket, such as <c>Metal</c>.</summary>
    public Resource? GetResource(ResourceType type) => resources.FirstOrDefault(resource => resource.resourceData.resourceType == type);
    public Resource? GetResource(ResourceData? data) => resources.FirstOrDefault(resource => resource.resourceData == data);

    public bool CanBuy(Cost cost) => CanBuy(PriceOf(cost));
    public bool CanBuy(Price price) => price.Amount == 0 || GetResource(price.resourceData)?.CanRemove(price.Amount) == true;

    /// <summary>False: the player has less, and nothing is paid.</summary>
    public bool Buy(Price price) => price.Amount == 0 || GetResource(price.resourceData)?.TryRemove(price.Amount) == true;

    public Price PriceOf(Cost cost) => new(GetResource(cost.Currency)?.resourceData, cost.Amount);
}
