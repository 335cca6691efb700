namespace Draskel.Client;

/// <summary>Carries out the calls to "Tutorial" in <c>content/</c>. Each one is passed on to the part of the client that does it.</summary>
public sealed class ManageTutorial : Component, ITutorialCalls
{
    private const float BlendSeconds = .25f;

    private AssetRefItemConfig _itemToSpawn;

    private static PlayerControlsManager? Controls => PlayerControlsManager.Instance;
    private static HUDManager? Hud => HUDManager.Instance;
    private static InteractionPrompts? Offers => Client.InteractionPrompts.Instance;
    private static InventoryScreen? Bag => UIManager.Instance?.GetScreen<InventoryScreen>();
    private static AssetRefItemConfig[] Supplies => GameAssets.Only<StoryScript>().ListItemToSpawn;

    public void SetIndexStory(int index) => GameManager.Instance!.SetStoryIndex(index);
    public void ForceSave() => SaveManager.Instance?.TrySave();

    public void AllowedSave(bool canSave)
    {
        SaveManager.Instance?.SetCanSave(canSave);
        if (canSave) ForceSave();
    }

    public void FocusBuilding(BuildingData b)
    {
        if (BuildingsManager.Instance is not { Buildings: { } buildings } manager) return;
        if (buildings.Here.FirstOrDefault(building => building.Id == b.Name) is { } building) manager.FocusOnBuilding(building);
    }

    public void FocusPlayer() => CameraManager.Instance?.SetCameraPriorityTo(CameraManager.CameraType.Main, null, BlendSeconds);

    public void DisplayTutorialMove()
    {
        DisplayMoveJoystick();
        Controls?.DisplayTutorialMove(true);
    }

    public void HideTutorialMove()
    {
        Controls?.DisplayTutorialMove(false);
        HideTipTutorial();
    }

    public void DisplayMoveJoystick() => Controls?.SetControlsActive(move: true, aim: false);

    public void DisplayTutorialAim()
    {
        Controls?.SetControlsActive(move: true, aim: true);
        Controls?.DisplayTutorialAim(true);
        AimingHand.Instance?.Display(true);
    }

    public void HideTutorialAim()
    {
        Controls?.DisplayTutorialAim(false);
        AimingHand.Instance?.Display(false);
        HideTipTutorial();
    }

    public void DisplayControl(bool display)
    {
        if (!display) Controls?.ResetControls();
        Controls?.SetControlsActive(move: display, aim: display);
    }

    public void DisplayTutorialInteract(bool display)
    {
        Offers?.DisplayTutorialInteract(display);
        EnableInteractButton();
    }

    public void EnableInteractButton() => Offers?.SetEnableContextButton(true, true);

    public void DisplayTutorialOnEquipInteract()
    {
        Offers?.DisplayTutorialInteractEquip();
        Offers?.SetEnableContextButton(false, true);
    }

    public void DisplayTutorialOnLootInteract()
    {
        Offers?.DisplayTutorialInteract(true);
        Offers?.SetEnableContextButton(true, false);
    }

    public void ShowTipTutorial(string tip) => TutorialTipUI.Instance?.ShowTutorialTip(tip);
    public void HideTipTutorial() => TutorialTipUI.Instance?.HideTutorialTip();

    public void DisplayTimerRaid(bool display) => Hud?.DisplayTimerRaid(display);
    public void DisplayInfoRaid(bool display) => Hud?.DisplayInfoRaidFTUE(display);
    public void DisplayGoalRaid(bool display) => Hud?.DisplayGoalRaidFTUE(display);
    public void DisplayCompass(bool display) => Hud?.DisplayCompass(display);
    public void DisplayInfoCorner(bool display) => Hud?.DisplayInfoCorner(display);
    public void SetDisplayKillStreak(bool display) => Hud?.DisplayKillStreak(display);
    public void DisplayArrowScoreStreak(bool display) => Hud?.DisplayArrowScoreStreak(display);
    public void FirstDisplayScoreStreak(float timeTransition) => Hud?.FirstDisplayScoreStreak(timeTransition);
    public void FocusScoreStreak(float timeTransition) => Hud?.FocusScoreStreak(timeTransition);

    public void DisplayTakeAll(bool display) => Bag?.TakeAllButton.Node.Active = display;
    public void DisplayTutorialDoubleTap() => Bag?.WaitInitInventory();
    public void BlockOverLayerHideInventory(bool block) => Bag?.AllowOverlayClose = !block;

    public void AllowOnlyDoubleTapAllInventories(bool allow)
    {
        foreach (var view in Bag?.GetInventoryViews() ?? [])
        {
            view.LockDoubleTap = false;
            view.LockContextMenu = allow;
            view.LockDrag = allow;
            view.LockDrop = allow;
            view.LockRotate = allow;
        }
    }

    public void ShowTutorialOnUpgrade(string id) => FTUEDialogueMissionManager.Instance?.ShowTutorialOnUpgrade(id);
    public void HideTutorialOnUpgrade(string id) => FTUEDialogueMissionManager.Instance?.HideTutorialOnUpgrade(id);
    public void DisplayCustomization() => UIManager.Instance?.GetScreen<PlayerCustomizationScreen>()?.ShowTutorial();
    public void DisplayCancelRaid(bool display) => UIManager.Instance?.GetScreen<MatchIntroScreen>()?.DisplayCancelRaid(display);
    public void FocusButton(int typeButton) => Hud?.DisplayTutorialButton((HUDManager.ButtonType)typeButton, true);

    public void SetSoloRaid(bool solo)
    {
        GameManager.Instance!.PlayDataInfo.SoloPlay = solo;
        SocialManager.Instance?.Choice.SelectRaid("apo");
    }

    public void SetRaid(string id)
    {
        SocialManager.Instance?.Choice.SelectRaid(id);
        UpdateLoadoutInfoEvent();
    }

    public void CleanMission() => MissionManager.Instance?.CleanAllMissions();
    public void CleanXpBonus() => LevelManager.Instance?.CleanBonus();
    public void GiveResourceGold(int amount) => ResourceManager.Instance?.Gold.Add(amount);
    public void UpdateLoadoutInfoEvent() => PlayerDataManager.Instance?.UpdateLoadoutInfo();

    public void AutoEquipClick12() => MultiplayerManager.Send(new EquipNewInventoryItemCommand
    {
        Owner = Q.Me, SlotType = EquipmentSlotType.Weapon, InventoryItem = Make(GameAssets.Rules.Items.BasicWeaponConfig),
    });

    public void SetItemForDropPod(int index)
    {
        if (index < Supplies.Length) _itemToSpawn = Supplies[index];
        else Log.Error("Index out of range");
    }

    public void SpawnSupplyDrop(string at)
    {
        if (MapPoint.Find(at) is { } point) RaidManager.Instance?.SpawnDrop(point.Position.ToFixed(), Make(_itemToSpawn));
    }

    public void SetFinishIntroUserProp()
    {
        Tracking.SetUserProperty("FTUE_1_intro_complete", 1);
        if (GlobalAccessor.TryGetTimeSpentInRaid(out var seconds))
            Tracking.TrackEvent("Intro_Complete", new() { ["time_in_raid"] = (int)seconds });
        Tracking.AddUserProperty("RAID_Time_Spent_total", seconds);
    }

    /// <summary>When a session ends, takes back what lessons have changed in the controls, the prompts and the inventory screen. This component outlives the
    /// session, which may end in the middle of a lesson.</summary>
    protected override void OnCreated() => MultiplayerManager.OnDisconnectedEvent.Subscribe(this, () =>
    {
        HideTutorialMove();
        HideTutorialAim();
        DisplayTutorialInteract(false);
        DisplayTakeAll(true);
        AllowOnlyDoubleTapAllInventories(false);
        BlockOverLayerHideInventory(false);
    });

    private static InventoryItem Make(AssetRefItemConfig item) =>
        ItemDatabase.Make(GameAssets.All.Find<ItemConfig>(item.Id)!) with { InstanceId = ItemIdGenerator.Next() };
}
