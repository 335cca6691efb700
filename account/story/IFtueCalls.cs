namespace Draskel.Accounts;

/// <summary>Steps of the first lessons ("Ftue" is short for first-time user experience). Designers' data calls them with "Ftue." in front.</summary>
public interface IFtueCalls
{
    void SetIndexStory([Chapter] int index);

    /// <summary>Begins the present chapter's lesson at home.</summary>
    void CheckHQFTUE();
    void FirstStepTutoLoadout();
    void StartFirstRaid();
    void QuitLoadout();
    void StartDisplayTutoOnWeapon();
    void StartDisplayTutoOnArmor();
    void EndTutoShop();
    void ShowTutoOnUpgrade([SkillId] string id);
    void HideTutoOnUpgrade([SkillId] string id);
    void TryStartTutoCollectFirstRewardBP();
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
