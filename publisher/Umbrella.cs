using QZAds.Ads;
using QZGDPR.GDPR;

namespace QZCore;

/// <summary>Gives the game access to advertisements and to the privacy settings. Each of these services may be missing, and then its access object does
/// nothing.</summary>
public sealed class Umbrella
{
    private readonly AdsAccess _ads = new();
    private readonly GDPRAccess _privacy = new();

    public static Umbrella Instance { get; } = new();
    public static AdsAccess Ads => Instance._ads;
    public static GDPRAccess GDPR => Instance._privacy;

    public sealed class AdsAccess
    {
        public AdsManager? Manager { get; set; }

        /// <summary>Shows an ad. Without a <c>Manager</c> there is no ad, and the callback is never called.</summary>
        public void ShowRewardAd(string location, Action<AdsManager.VideoResult> rewardAdFinished)
        {
            if (Manager.Alive()) Manager!.ShowRewardAd(location, rewardAdFinished);
        }
    }

    public sealed class GDPRAccess
    {
        public GDPRManager? Manager { get; set; }

        public string GetPrivacyButtonText() => Manager.OrNone()?.PrivacyButtonText ?? "";
        public void OnPrivacyButtonClicked() => Manager.OrNone()?.OnPrivacyButtonClicked();
    }
}
