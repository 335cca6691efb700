namespace QZAds.Ads;

/// <summary>Notices about full-screen ads. While an ad is shown, the game's own sound is silent.</summary>
public static class AdEvents
{
    public static Notice AdStartedShow { get; } = new();
    public static Notice<string> AdShown { get; } = new();
    public static Notice AdFailedShow { get; } = new();
    public static Notice<AdRevenue> RewardedRevenuePaid { get; } = new();
}

/// <summary>What a watched ad earned. <c>Revenue</c> is in dollars.</summary>
public sealed record AdRevenue(string AdUnitId, double Revenue, string Placement, string NetworkName, string NetworkPlacement);
