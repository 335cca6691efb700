namespace Draskel.Accounts;

/// <summary>One currency.</summary>
[AssetFolder("currencies")]
public sealed class ResourceData : Asset
{
    public ResourceType resourceType { get; init; }

    /// <summary>The most that a player can have.</summary>
    [Allowed(1, 2000000000)] public int maxAmount { get; init; }
    public string displayName { get; init; } = "";

    /// <summary>The name of the sprite that stands for the currency in texts.</summary>
    public string id { get; init; } = "";
    public string trackingId { get; init; } = "";
}
