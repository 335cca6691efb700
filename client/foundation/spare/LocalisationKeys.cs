namespace Draskel.Client;

/// <summary>Names the texts of the publisher's own popups in the table of translations.</summary>
public static class LocalisationKeys
{
    public const string AdBreakPopupCollectButton = "AdBreakPopup.CollectButton";
    public const string AdBreakPopupContinueButton = "AdBreakPopup.ContinueButton";
    public const string AdBreakPopupNoThanks = "AdBreakPopup.NoThanks";
    public const string AdBreakPopupPopupText = "AdBreakPopup.PopupText";

    public const string AndroidOkay = "Android.Okay";
    public const string AndroidStoragePermissionTitle = "Android.StoragePermissionTitle";

    public const string AppleCFBundleDisplayName = "Apple.CFBundleDisplayName";
    public const string AppleCFBundleName = "Apple.CFBundleName";
    public const string AppleNSCalendarsUsageDescription = "Apple.NSCalendarsUsageDescription";
    public const string AppleNSLocationAlwaysUsageDescription = "Apple.NSLocationAlwaysUsageDescription";
    public const string AppleNSLocationWhenInUseUsageDescription = "Apple.NSLocationWhenInUseUsageDescription";
    public const string AppleNSPhotoLibraryUsageDescription = "Apple.NSPhotoLibraryUsageDescription";

    public const string CosmeticMissOut = "Cosmetic.MissOut";

    public const string CrossPromotionPlayNow = "CrossPromotion.PlayNow";

    public const string FeedbackEmailBody = "Feedback.EmailBody";
    public const string FeedbackEmailRecipient = "Feedback.EmailRecipient";
    public const string FeedbackEmailSubject = "Feedback.EmailSubject";

    public const string ForceUpgradeBody = "ForceUpgrade.Body";
    public const string ForceUpgradeButton = "ForceUpgrade.Button";
    public const string ForceUpgradeTitle = "ForceUpgrade.Title";

    public const string GdprAndroidRevokeConsent = "GDPR.AndroidRevokeConsent";
    public const string GdprAndroidRevokeConsentAlt = "GDPR.AndroidRevokeConsentAlt";
    public const string GdprBody = "GDPR.Body";
    public const string GdprBodyAlt = "GDPR.BodyAlt";
    public const string GdprBodyNoTracking = "GDPR.BodyNoTracking";
    public const string GdprFooter = "GDPR.Footer";
    public const string GdprIAgree = "GDPR.IAgree";
    public const string GdprIAgreeAlt = "GDPR.IAgreeAlt";
    public const string GdprIosRevokeConsent = "GDPR.IosRevokeConsent";
    public const string GdprIosRevokeConsentAlt = "GDPR.IosRevokeConsentAlt";
    public const string GdprIosRevokeConsentNoTracking = "GDPR.IosRevokeConsentNoTracking";
    public const string GdprLearnMoreTickBox = "GDPR.LearnMoreTickBox";
    public const string GdprLink = "GDPR.Link";
    public const string GdprNoThanks = "GDPR.NoThanks";
    public const string GdprOK = "GDPR.OK";
    public const string GdprOneTapConfirm = "GDPR.OneTapConfirm";
    public const string GdprOneTapDesc = "GDPR.OneTapDesc";
    public const string GdprOneTapGDPRToggleDesc = "GDPR.OneTapGDPRToggleDesc";
    public const string GdprOneTapLearnMore = "GDPR.OneTapLearnMore";
    public const string GdprOneTapLearnMoreTitle = "GDPR.OneTapLearnMoreTitle";
    public const string GdprOneTapLetsGoButton = "GDPR.OneTapLetsGoButton";
    public const string GdprOneTapListItem1 = "GDPR.OneTapListItem1";
    public const string GdprOneTapListItem2 = "GDPR.OneTapListItem2";
    public const string GdprOneTapListItem4 = "GDPR.OneTapListItem4";
    public const string GdprOneTapListItem5 = "GDPR.OneTapListItem5";
    public const string GdprOneTapMainBody1 = "GDPR.OneTapMainBody1";
    public const string GdprOneTapMainBody2 = "GDPR.OneTapMainBody2";
    public const string GdprOneTapNotAgreeDesc = "GDPR.OneTapNotAgreeDesc";
    public const string GdprOneTapPolicyToggleDesc = "GDPR.OneTapPolicyToggleDesc";
    public const string GdprOneTapTitle = "GDPR.OneTapTitle";
    public const string GdprPrivacyConfirm = "GDPR.PrivacyConfirm";
    public const string GdprPrivacyTickBox = "GDPR.PrivacyTickBox";
    public const string GdprSelectAcceptCheck = "GDPR.SelectAcceptCheck";
    public const string GdprTitle = "GDPR.Title";
    public const string GdprTitleAlt = "GDPR.TitleAlt";
    public const string GdprTitleNoTracking = "GDPR.TitleNoTracking";

    public const string GDPROneTapAreYouSureFixSettingsButton = "GDPROneTap.AreYouSureFixSettingsButton";
    public const string GDPROneTapAreYouSureStage1ChangeAnyTime = "GDPROneTap.AreYouSureStage1ChangeAnyTime";
    public const string GDPROneTapAreYouSureStage1Desc = "GDPROneTap.AreYouSureStage1Desc";
    public const string GDPROneTapAreYouSureStage1ListItem1 = "GDPROneTap.AreYouSureStage1ListItem1";
    public const string GDPROneTapAreYouSureStage1ListItem2 = "GDPROneTap.AreYouSureStage1ListItem2";
    public const string GDPROneTapAreYouSureStage1Title = "GDPROneTap.AreYouSureStage1Title";
    public const string GDPROneTapAreYouSureStage2ChangeAnyTime = "GDPROneTap.AreYouSureStage2ChangeAnyTime";
    public const string GDPROneTapAreYouSureStage2Desc = "GDPROneTap.AreYouSureStage2Desc";
    public const string GDPROneTapAreYouSureStage2ListItem1 = "GDPROneTap.AreYouSureStage2ListItem1";
    public const string GDPROneTapAreYouSureStage2ListItem2 = "GDPROneTap.AreYouSureStage2ListItem2";
    public const string GDPROneTapAreYouSureStage2Title = "GDPROneTap.AreYouSureStage2Title";
    public const string GDPROneTapAreYouSureUnderstand = "GDPROneTap.AreYouSureUnderstand";
    public const string GDPROneTapInfoSettingsBackButton = "GDPROneTap.InfoSettingsBackButton";
    public const string GDPROneTapInfoSettingsPrivacyPolicy = "GDPROneTap.InfoSettingsPrivacyPolicy";
    public const string GDPROneTapInfoSettingsSaveButton = "GDPROneTap.InfoSettingsSaveButton";
    public const string GDPROneTapInfoSettingsTitle = "GDPROneTap.InfoSettingsTitle";
    public const string GDPROneTapInfoSettingsToggle = "GDPROneTap.InfoSettingsToggle";
    public const string GDPROneTapPrivacySettingsButton = "GDPROneTap.PrivacySettingsButton";
    public const string GDPROneTapSupportButton = "GDPROneTap.SupportButton";

    public const string GDPRReminderPrivacyButton = "GDPRReminder.PrivacyButton";
    public const string GDPRReminderTitle = "GDPRReminder.Title";

    public const string GenericGameName = "Generic.GameName";

    public const string IdfaAccept = "IDFA.Accept";
    public const string IdfaDescription = "IDFA.Description";
    public const string IdfaDontAllowButton = "IDFA.DontAllowButton";
    public const string IdfaNSUserTrackingUsageDescription = "IDFA.NSUserTrackingUsageDescription";
    public const string IdfaTitle = "IDFA.Title";

    public const string LoadingScreenLoading = "LoadingScreen.Loading";

    public const string PopupClearInterstitialTitle = "PopupClearInterstitial.Title";

    public const string PopUpForceConnectionOkay = "PopUpForceConnection.Okay";
    public const string PopUpForceConnectionTitle = "PopUpForceConnection.Title";

    public const string PopupNoConnectionNoAdToShow = "PopupNoConnection.NoAdToShow";
    public const string PopupNoConnectionNoConnection = "PopupNoConnection.NoConnection";
    public const string PopupNoConnectionOkay = "PopupNoConnection.Okay";

    public const string PopUpSettingsConsentManagement = "PopUpSettings.ConsentManagement";
    public const string PopUpSettingsPrivacyPolicy = "PopUpSettings.PrivacyPolicy";
    public const string PopUpSettingsTitle = "PopUpSettings.Title";

    public const string PushMessageBody1 = "PushMessage.Body1";
    public const string PushMessageBody2 = "PushMessage.Body2";
    public const string PushMessageBody3 = "PushMessage.Body3";
    public const string PushMessageTitle1 = "PushMessage.Title1";
    public const string PushMessageTitle2 = "PushMessage.Title2";
    public const string PushMessageTitle3 = "PushMessage.Title3";

    public const string RatingWidgetFeedback = "RatingWidget.Feedback";
    public const string RatingWidgetHighNoPrize = "RatingWidget.HighNoPrize";
    public const string RatingWidgetHighPrize = "RatingWidget.HighPrize";
    public const string RatingWidgetLow = "RatingWidget.Low";
    public const string RatingWidgetPleaseRate = "RatingWidget.PleaseRate";
    public const string RatingWidgetRate = "RatingWidget.Rate";
    public const string RatingWidgetTitle = "RatingWidget.Title";

    public const string SettingsScreenEmailBody = "SettingsScreen.EmailBody";
    public const string SettingsScreenEmailRecipient = "SettingsScreen.EmailRecipient";
    public const string SettingsScreenEmailSubject = "SettingsScreen.EmailSubject";
}
