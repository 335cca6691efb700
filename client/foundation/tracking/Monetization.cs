using QZAds.Ads;
using QZCore;

namespace Draskel.Client;

/// <summary>Video ads that reward the player.</summary>
public static class Monetization
{
    private static readonly object Owner = new();
    private static bool _initialized;

    /// <summary>Call it before the first scene.</summary>
    public static void Init()
    {
        if (_initialized) return;
        Log.Info("Monetization initialized");
        AdEvents.RewardedRevenuePaid.Subscribe(Owner, OnRewardedRevenuePaid);
        _initialized = true;
    }

    /// <summary>Shows an ad, and calls <c>onSuccess</c> or <c>onFail</c> afterwards. False: the computer is offline, and <c>onFail</c> was called at
    /// once.</summary>
    public static bool TryShowRewardedAd(string placement, Action? onSuccess, Action? onFail)
    {
        if (!Device.Reachable)
        {
            onFail?.Invoke();
            return false;
        }
        Umbrella.Ads.ShowRewardAd(placement, result => (result == AdsManager.VideoResult.Finished ? onSuccess : onFail)?.Invoke());
        return true;
    }

    private static void OnRewardedRevenuePaid(AdRevenue ad) => Tracking.TrackEvent("Ad_Displayed", new()
    {
        ["$revenue"] = ad.Revenue, ["$revenueType"] = "Ad_Rewarded", ["Placement"] = ad.Placement, ["NetworkName"] = ad.NetworkName,
        ["NetworkPlacement"] = ad.NetworkPlacement, ["AdUnitId"] = ad.AdUnitId,
    });
}
