namespace Draskel.Accounts;

/// <summary>Steps of the first lessons ("Ftue" is short for first-time user experience). Designers' data calls them with "Ftue." in front.</summary>
public interface IFtueCalls
{
    void SetIndexStory([Chapter] int index);

    /// <summary>Begins the present chapter's lesson at home.</summary>
    void CheckHQFTUE();
    void FirstStepTutorialLoadout();
    void StartFirstRaid();
    void QuitLoadout();
    void StartDisplayTutorialOnWeapon();
    void StartDisplayTutorialOnArmor();
    void EndTutorialShop();
    void ShowTutorialOnUpgrade([SkillId] string id);
    void HideTutorialOnUpgrade([SkillId] string id);
    void TryStartTutorialCollectFirstRewardBP();
    void SelectFirstRewardAvailable();
    void SetCurrentPlayData(PlayData data);

    // These calls record in analytics how far new players come.
    void TrackEvent(string eventKey);
    void TrackEventReadyToPlayDesert1();
    void AddTimeSpentEndDesert1();
    void SetTrackingEventDropDesert2();
    void FinishDesert2TrackEvent();
    void StartRaidApoTrackEvent();
    void EndRaidApoTrackEvent();
}
