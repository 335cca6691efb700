namespace Draskel.Accounts;

/// <summary>What the story can do with the player's screen, controls and items. Designers' data calls it with "Tutorial." in front.</summary>
public interface ITutorialCalls
{
    void SetIndexStory([Chapter] int index);

    // Saving. Nothing is written until it is allowed again.
    void ForceSave();
    void AllowedSave(bool CanSave);

    // Where the camera looks.
    void FocusBuilding(BuildingData b);
    void FocusPlayer();

    // The sticks and buttons.
    void DisplayTutoMove();
    void HideTutoMove();
    void DisplayMoveJoystick();
    void DisplayTutoAim();
    void HideTutoAim();
    void DisplayControl(bool display);
    void DisplayTutoInteract(bool display);
    void EnableInteractButton();
    void DisplayTutoOnEquipInteract();
    void DisplayTutoOnLootInteract();

    // What lies over the raid.
    void ShowTipTuto(string tip);
    void HideTipTuto();
    void DisplayTimerRaid(bool display);
    void DisplayInfoRaid(bool display);
    void DisplayGoalRaid(bool display);
    void DisplayCompass(bool display);
    void DisplayInfoCorner(bool display);
    void SetDisplayKillStreak(bool display);
    void DisplayArrowScoreStreak(bool display);
    void FirstDisplayScoreStreak(float timeTransition);
    void FocusScoreStreak(float timeTransition);

    // The bag in a raid.
    void DisplayTakeALl(bool display);
    void AllowOnlyDoubleTapAllInventories(bool allow);
    void DisplayTutoDoubleTap();
    void BlockOverLayerHideInventory(bool block);

    // Home.
    void ShowTutoOnUpgrade([SkillId] string id);
    void HideTutoOnUpgrade([SkillId] string id);
    void DisplayCustomization();
    void DisplayCancelRaid(bool display);

    /// <summary>By the number of the headquarters' button.</summary>
    void FocusButton(int typeButton);

    // Raids.
    void SetSoloRaid(bool solo);
    void SetRaid([RaidId] string id);

    // What the player has.
    void CleanMission();
    void CleanXpBonus();
    void GiveResourceGold(int amount);
    void AutoEquipeClick12();
    void UpdateLoadoutInfoEvent();

    /// <summary><c>index</c>: of the item in the story's list, <c>StoryScript.listItemToSpawn</c>.</summary>
    void Set_itemForDropPod(int index);
    void SpawnSuplyDrop([MapPoint] string at);

    void SetFinishIntroUserProp();
}
