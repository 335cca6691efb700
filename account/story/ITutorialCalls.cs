namespace Draskel.Accounts;

/// <summary>What the story can do with the player's screen, controls and items. Designers' data calls it with "Tutorial." in front.</summary>
public interface ITutorialCalls
{
    void SetIndexStory([Chapter] int index);

    // These calls control saving. After `AllowedSave` with false, nothing is written until it is called with true.
    void ForceSave();
    void AllowedSave(bool canSave);

    // These calls choose what the camera looks at.
    void FocusBuilding(BuildingData b);
    void FocusPlayer();

    // These calls show, hide and explain the touch sticks and buttons.
    void DisplayTutorialMove();
    void HideTutorialMove();
    void DisplayMoveJoystick();
    void DisplayTutorialAim();
    void HideTutorialAim();
    void DisplayControl(bool display);
    void DisplayTutorialInteract(bool display);
    void EnableInteractButton();
    void DisplayTutorialOnEquipInteract();
    void DisplayTutorialOnLootInteract();

    // These calls show and hide parts of the HUD.
    void ShowTipTutorial(string tip);
    void HideTipTutorial();
    void DisplayTimerRaid(bool display);
    void DisplayInfoRaid(bool display);
    void DisplayGoalRaid(bool display);
    void DisplayCompass(bool display);
    void DisplayInfoCorner(bool display);
    void SetDisplayKillStreak(bool display);
    void DisplayArrowScoreStreak(bool display);
    void FirstDisplayScoreStreak(float timeTransition);
    void FocusScoreStreak(float timeTransition);

    // These calls control the inventory screen in a raid.
    void DisplayTakeAll(bool display);
    void AllowOnlyDoubleTapAllInventories(bool allow);
    void DisplayTutorialDoubleTap();
    void BlockOverLayerHideInventory(bool block);

    // These calls control screens between raids.
    void ShowTutorialOnUpgrade([SkillId] string id);
    void HideTutorialOnUpgrade([SkillId] string id);
    void DisplayCustomization();
    void DisplayCancelRaid(bool display);

    /// <summary>Points at a button of the headquarters. <c>typeButton</c>: the button's number in <c>HUDManager.ButtonType</c>.</summary>
    void FocusButton(int typeButton);

    // These calls choose the next raid.
    void SetSoloRaid(bool solo);
    void SetRaid([RaidId] string id);

    // These calls change what the player has.
    void CleanMission();
    void CleanXpBonus();
    void GiveResourceGold(int amount);
    void AutoEquipClick12();
    void UpdateLoadoutInfoEvent();

    /// <summary>Chooses the item that <c>SpawnSupplyDrop</c> drops. <c>index</c>: the item's place in <c>StoryScript.ListItemToSpawn</c>.</summary>
    void SetItemForDropPod(int index);
    void SpawnSupplyDrop([MapPoint] string at);

    void SetFinishIntroUserProp();
}
