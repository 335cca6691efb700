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

    // These calls show and hide parts of the HUD.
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

    // These calls control the inventory screen in a raid.
    void DisplayTakeALl(bool display);
    void AllowOnlyDoubleTapAllInventories(bool allow);
    void DisplayTutoDoubleTap();
    void BlockOverLayerHideInventory(bool block);

    // These calls control screens between raids.
    void ShowTutoOnUpgrade([SkillId] string id);
    void HideTutoOnUpgrade([SkillId] string id);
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
    void AutoEquipeClick12();
    void UpdateLoadoutInfoEvent();

    /// <summary>Chooses the item that <c>SpawnSuplyDrop</c> drops. <c>index</c>: the item's place in <c>StoryScript.ListItemToSpawn</c>.</summary>
    void SetItemForDropPod(int index);
    void SpawnSuplyDrop([MapPoint] string at);

    void SetFinishIntroUserProp();
}
