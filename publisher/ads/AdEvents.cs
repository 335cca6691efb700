namespace QZAds.Ads;

/// What happens around full-screen ads. The game's own sound is silent meanwhile.
public static class AdEvents
{
    public static Notice AdStartedShow { get; } = new();
    public static Notice<string> AdShown { get; } = new();
    public static Notice AdFailedShow { get; } = new();
    public static Notice<AdRevenue> RewardedRevenuePaid { get; } = new();
}

/// What an ad brought. Revenue is in dollars.
public sealed record AdRevenue(string AdUnitId, double Revenue, string Placement, string NetworkName, string NetworkPlacement);
