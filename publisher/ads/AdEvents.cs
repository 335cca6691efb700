namespace QZAds.Ads;

/// <summary>What happens around full-screen ads. The game's own sound is silent while one is shown.</summary>
public static class AdEvents
{
    public static Notice AdStartedShow { get; } = new();
    public static Notice<string> AdShown { get; } = new();
    public static Notice AdFailedShow { get; } = new();
    public static Notice<AdRevenue> RewardedRevenuePaid { get; } = new();
}

/// <summary>What a watched ad earned. <c>Revenue</c> is in dollars.</summary>
public sealed record AdRevenue(string AdUnitId, double Revenue, string Placement, string NetworkName, string NetworkPlacement);
