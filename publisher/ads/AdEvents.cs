namespace QZAds.Ads;

/// What happens around full-screen ads. The game's own sound is silent while one is shown.
public static class AdEvents
{
    public static Notice AdStartedShow { get; } = new();
    public static Notice<string> AdShown { get; } = new();
    public static Notice AdFailedShow { get; } = new();
    public static Notice<AdRevenue> RewardedRevenuePaid { get; } = new();
}

/// What a watched ad earned. `Revenue` is in dollars.
public sealed record AdRevenue(string AdUnitId, double Revenue, string Placement, string NetworkName, string NetworkPlacement);
