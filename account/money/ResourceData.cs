namespace Draskel.Accounts;

/// One currency.
[AssetFolder("currencies")]
public sealed class ResourceData : Asset
{
    public ResourceType resourceType { get; init; }

    /// The most that a player can have.
    [Allowed(1, 2000000000)] public int maxAmount { get; init; }
    public string displayName { get; init; } = "";

    /// The sprite that stands for it in texts.
    public string id { get; init; } = "";
    public string trackingId { get; init; } = "";
}
