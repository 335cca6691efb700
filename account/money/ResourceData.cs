namespace Draskel.Accounts;

/// <summary>One currency.</summary>
[AssetFolder("currencies")]
public sealed class ResourceData : Asset
{
    public ResourceType ResourceType { get; init; }

    /// <summary>The most that a player can have.</summary>
    [Allowed(1, 2000000000)] public int MaxAmount { get; init; }
    public string DisplayName { get; init; } = "";

    /// <summary>The name of the sprite that stands for the currency in texts.</summary>
    public string ResourceId { get; init; } = "";
    public string TrackingId { get; init; } = "";
}
