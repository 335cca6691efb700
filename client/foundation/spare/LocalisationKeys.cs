/*
 * Holds the keys as constants, so that a misspelt name fails to compile instead of missing its
 * text at run time. Each value is a group, a dot and an entry, and the constant's name is the same
 * without the dot: "Android.Okay" becomes AndroidOkay. The values must match the table of
 * translations letter for letter, so renaming a constant is harmless to the lookup, but changing
 * its value isn't. Constants are compiled into the code that uses them, so other assemblies must
 * be rebuilt after a value changes.
 */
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

    /// <summary>
    /// After the dot, these entries are spelt exactly as the keys of an iOS app's Info.plist. The
    /// two bundle entries name the app, and the UsageDescription entries are the reasons that iOS
    /// shows when it asks for a permission.
    /// </summary>
    public const string AppleCFBundleDisplayName = "Apple.CFBundleDisplayName";
    public const string AppleCFBundleName = "Apple.CFBundleName";
    public const string AppleNSCalendarsUsageDescription = "Apple.NSCalendarsUsageDescription";
    /// <summary>
    /// iOS distinguishes access to the location at any time from access only while the app is in
    /// use, so each has a text of its own.
    /// </summary>
    public const string AppleNSLocationAlwaysUsageDescription = "Apple.NSLocationAlwaysUsageDescription";
    public const string AppleNSLocationWhenInUseUsageDescription = "Apple.NSLocationWhenInUseUsageDescription";
    public const string AppleNSPhotoLibraryUsageDescription = "Apple.NSPhotoLibraryUsageDescription";

    public const string CosmeticMissOut = "Cosmetic.MissOut";

    public const string CrossPromotionPlayNow = "CrossPromotion.PlayNow";

    /// <summary>
    /// The group SettingsScreen below has the same three entries for an email. They are separate
    /// keys, so a change to one set doesn't reach the other.
    /// </summary>
    public const string FeedbackEmailBody = "Feedback.EmailBody";
    public const string FeedbackEmailRecipient = "Feedback.EmailRecipient";
    public const string FeedbackEmailSubject = "Feedback.EmailSubject";

    public const string ForceUpgradeBody = "ForceUpgrade.Body";
    public const string ForceUpgradeButton = "ForceUpgrade.Button";
    public const string ForceUpgradeTitle = "ForceUpgrade.Title";

    /// <summary>
    /// Some entries come in variants, marked by the endings Alt and NoTracking. Body, Title and
    /// IosRevokeConsent have both variants, while AndroidRevokeConsent and IAgree have only Alt.
    /// Code that picks a variant by its ending must allow for those that don't exist.
    /// </summary>
    public const string GDPRAndroidRevokeConsent = "GDPR.AndroidRevokeConsent";
    public const string GDPRAndroidRevokeConsentAlt = "GDPR.AndroidRevokeConsentAlt";
    public const string GDPRBody = "GDPR.Body";
    public const string GDPRBodyAlt = "GDPR.BodyAlt";
    public const string GDPRBodyNoTracking = "GDPR.BodyNoTracking";
    public const string GDPRFooter = "GDPR.Footer";
    public const string GDPRIAgree = "GDPR.IAgree";
    public const string GDPRIAgreeAlt = "GDPR.IAgreeAlt";
    public const string GDPRIosRevokeConsent = "GDPR.IosRevokeConsent";
    public const string GDPRIosRevokeConsentAlt = "GDPR.IosRevokeConsentAlt";
    public const string GDPRIosRevokeConsentNoTracking = "GDPR.IosRevokeConsentNoTracking";
    public const string GDPRLearnMoreTickBox = "GDPR.LearnMoreTickBox";
    public const string GDPRLink = "GDPR.Link";
    public const string GDPRNoThanks = "GDPR.NoThanks";
    public const string GDPROK = "GDPR.OK";
    /// <summary>
    /// From here to GDPROneTapTitle, OneTap is part of the entry and the group is still GDPR, as in
    /// "GDPR.OneTapTitle".
    /// </summary>
    public const string GDPROneTapConfirm = "GDPR.OneTapConfirm";
    public const string GDPROneTapDesc = "GDPR.OneTapDesc";
    public const string GDPROneTapGDPRToggleDesc = "GDPR.OneTapGDPRToggleDesc";
    public const string GDPROneTapLearnMore = "GDPR.OneTapLearnMore";
    public const string GDPROneTapLearnMoreTitle = "GDPR.OneTapLearnMoreTitle";
    public const string GDPROneTapLetsGoButton = "GDPR.OneTapLetsGoButton";
    /// <summary>
    /// The numbers go 1, 2, 4, 5. There is no key for 3, so a loop that counts through the items
    /// would ask for one that isn't defined here.
    /// </summary>
    public const string GDPROneTapListItem1 = "GDPR.OneTapListItem1";
    public const string GDPROneTapListItem2 = "GDPR.OneTapListItem2";
    public const string GDPROneTapListItem4 = "GDPR.OneTapListItem4";
    public const string GDPROneTapListItem5 = "GDPR.OneTapListItem5";
    public const string GDPROneTapMainBody1 = "GDPR.OneTapMainBody1";
    public const string GDPROneTapMainBody2 = "GDPR.OneTapMainBody2";
    public const string GDPROneTapNotAgreeDesc = "GDPR.OneTapNotAgreeDesc";
    public const string GDPROneTapPolicyToggleDesc = "GDPR.OneTapPolicyToggleDesc";
    public const string GDPROneTapTitle = "GDPR.OneTapTitle";
    public const string GDPRPrivacyConfirm = "GDPR.PrivacyConfirm";
    public const string GDPRPrivacyTickBox = "GDPR.PrivacyTickBox";
    public const string GDPRSelectAcceptCheck = "GDPR.SelectAcceptCheck";
    public const string GDPRTitle = "GDPR.Title";
    public const string GDPRTitleAlt = "GDPR.TitleAlt";
    public const string GDPRTitleNoTracking = "GDPR.TitleNoTracking";

    /// <summary>
    /// Here the group itself is GDPROneTap, so the dot comes later than in the OneTap entries
    /// above: "GDPROneTap.SupportButton" but "GDPR.OneTapTitle". The constants' names look alike in
    /// both groups, so the key can't be worked out from the name alone.
    /// </summary>
    public const string GDPROneTapAreYouSureFixSettingsButton = "GDPROneTap.AreYouSureFixSettingsButton";
    public const string GDPROneTapAreYouSureStage1ChangeAnyTime = "GDPROneTap.AreYouSureStage1ChangeAnyTime";
    public const string GDPROneTapAreYouSureStage1Desc = "GDPROneTap.AreYouSureStage1Desc";
    public const string GDPROneTapAreYouSureStage1ListItem1 = "GDPROneTap.AreYouSureStage1ListItem1";
    public const string GDPROneTapAreYouSureStage1ListItem2 = "GDPROneTap.AreYouSureStage1ListItem2";
    public const string GDPROneTapAreYouSureStage1Title = "GDPROneTap.AreYouSureStage1Title";
    /// <summary>
    /// Stage 2 repeats the five entries of stage 1 with only the digit changed, so an entry added
    /// to one stage probably needs its twin in the other.
    /// </summary>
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

    /// <summary>
    /// GDPRReminder is a group of its own too, not a set of entries in GDPR.
    /// </summary>
    public const string GDPRReminderPrivacyButton = "GDPRReminder.PrivacyButton";
    public const string GDPRReminderTitle = "GDPRReminder.Title";

    public const string GenericGameName = "Generic.GameName";

    public const string IDFAAccept = "IDFA.Accept";
    public const string IDFADescription = "IDFA.Description";
    public const string IDFADontAllowButton = "IDFA.DontAllowButton";
    /// <summary>
    /// Like the entries of the group Apple, this one ends in the name of an Info.plist key: the
    /// text that iOS shows when an app asks to track the user.
    /// </summary>
    public const string IDFANSUserTrackingUsageDescription = "IDFA.NSUserTrackingUsageDescription";
    public const string IDFATitle = "IDFA.Title";

    public const string LoadingScreenLoading = "LoadingScreen.Loading";

    /// <summary>
    /// The groups for popups are spelt in two ways, Popup here and in PopupNoConnection, but PopUp
    /// in PopUpForceConnection and PopUpSettings. Keys that differ only in case are different
    /// strings, so keep each spelling as it is.
    /// </summary>
    public const string PopupClearInterstitialTitle = "PopupClearInterstitial.Title";

    public const string PopUpForceConnectionOkay = "PopUpForceConnection.Okay";
    public const string PopUpForceConnectionTitle = "PopUpForceConnection.Title";

    public const string PopupNoConnectionNoAdToShow = "PopupNoConnection.NoAdToShow";
    public const string PopupNoConnectionNoConnection = "PopupNoConnection.NoConnection";
    public const string PopupNoConnectionOkay = "PopupNoConnection.Okay";

    public const string PopUpSettingsConsentManagement = "PopUpSettings.ConsentManagement";
    public const string PopUpSettingsPrivacyPolicy = "PopUpSettings.PrivacyPolicy";
    public const string PopUpSettingsTitle = "PopUpSettings.Title";

    /// <summary>
    /// Bodies and titles are both numbered from 1 to 3, so a message can take its two texts by the
    /// same number.
    /// </summary>
    public const string PushMessageBody1 = "PushMessage.Body1";
    public const string PushMessageBody2 = "PushMessage.Body2";
    public const string PushMessageBody3 = "PushMessage.Body3";
    public const string PushMessageTitle1 = "PushMessage.Title1";
    public const string PushMessageTitle2 = "PushMessage.Title2";
    public const string PushMessageTitle3 = "PushMessage.Title3";

    public const string RatingWidgetFeedback = "RatingWidget.Feedback";
    /// <summary>
    /// A high rating has two texts, with and without a prize, while a low one has a single text.
    /// </summary>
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
