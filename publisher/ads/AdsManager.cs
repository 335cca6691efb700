namespace QZAds.Ads;

/// Shows videos for which players are rewarded.
public abstract class AdsManager : Component
{
    public enum VideoResult { Failed = 0, FailedNoInternet = 1, Skipped = 2, Finished = 3 }

    /// `finished` is called once.
    public abstract void ShowRewardAd(string location, Action<VideoResult> finished);
}
