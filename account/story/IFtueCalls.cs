namespace Draskel.Accounts;

/// The steps of the first lessons, as their missions go on from one to the next. Content calls it "Ftue".
public interface IFtueCalls
{
    void SetIndexStory([Chapter] int index);

    /// For a chapter that begins in different ways.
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

    // How far new players come.
    void TrackEvent(string eventKey);
    void TrackEventReadyToPlayDesert1();
    void AddTimeSpentEndDesert1();
    void SetTrackingEventDropDesert2();
    void FinishDesert2TrackEvent();
    void StartRaidApoTrackEvent();
    void EndRaidApoTrackEvent();
}
