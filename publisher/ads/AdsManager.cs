namespace QZAds.Ads;

/// <summary>Shows videos for which players are rewarded.</summary>
public abstract class AdsManager : Component
{
    public enum VideoResult { Failed = 0, FailedNoInternet = 1, Skipped = 2, Finished = 3 }

    /// <summary>Shows an ad, and calls <c>finished</c> once with the result.</summary>
    public abstract void ShowRewardAd(string location, Action<VideoResult> finished);
}
