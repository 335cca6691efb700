/*
 * Sends lesson calls as text through ManageTutorial and checks in the running game that they take
 * effect. The calls stand in three tables of rows, for a raid, for the headquarters and for single
 * screens; a test brings the game into the state that its table needs and hands the rows to Make.
 * Make takes them in order within one session, so a row starts from what the rows before it have
 * left, and moving one can break its neighbours. The small readers at the end turn the game's
 * state into a value or short text to compare. Two more tests hold the tables against the call
 * interfaces and check that a new raid starts without the locks of the last.
 */
using Draskel.Publisher;

namespace Draskel.Client.Tests;

/// <summary>Tries the calls that designers' data can make to the lessons, including those that no lesson uses now.</summary>
public sealed class LessonCallTests : PlayedTest
{
    private const string Dash = "e2ecbe70-cf9a-4149-8b48-77d2ba4c339e";

    /// <summary>A call, and how its effect is checked: <c>Seen</c> returns <c>After</c> once the call has had its effect.</summary>
    private sealed record Row(string Call, Func<object?> Seen, object? After);

    /// <summary>
    /// The weapon's instance number before the calls at home. The row for AutoEquipClick12 reads it
    /// only when Make runs that row, so it has to be set after StartTaught has reloaded the game
    /// and before Make starts.
    /// </summary>
    private int _wornBefore;

    /// <summary>
    /// These three look up their object at each read and keep no reference, since the tests load
    /// scenes again and again.
    /// </summary>
    private static GoalDisplay Goal => HUDManager.Instance!.GoalDisplay;
    private static InventoryScreen Bag => UIManager.Instance!.GetScreen<InventoryScreen>()!;
    private static int Worn => EquipmentSlots.ItemOf(Q.FP, Q.Me, EquipmentSlotType.Weapon).InstanceId;

    /// <summary>
    /// The order carries meaning. The switches leave the goal display hidden, so it is shown again
    /// before the rows that need its parts active in the tree. The sticks go from "move" through
    /// "move, aim, hand on aim" down to no stick, each text differing from the one before.
    /// SetItemForDropPod only prepares the item that the next row finds in the pod as "rifle". Near
    /// the end, DisplayGoalRaid puts the enlarged gauge back, as otherwise FirstDisplayScoreStreak
    /// would find it large already.
    /// </summary>
    private Row[] InRaids =>
    [
        .. Switch<RaidTimer>("DisplayTimerRaid"), .. Switch<InGameLeaderboard>("DisplayInfoRaid"), .. Switch<GoalDisplay>("DisplayGoalRaid"),
        .. Switch<ExitCompass>("DisplayCompass"), .. Switch<InRaidGoldCounter>("DisplayInfoCorner"),
        new("Tutorial.DisplayGoalRaid true", IsShown<GoalDisplay>, true),
        new("Tutorial.SetDisplayKillStreak true", () => Goal.Rewards.ActiveInTree, true),
        new("Tutorial.SetDisplayKillStreak false", () => Goal.Rewards.ActiveInTree, false),
        new("Tutorial.DisplayArrowScoreStreak true", HasArrow, true), new("Tutorial.DisplayArrowScoreStreak false", HasArrow, false),

        new("Tutorial.HideTutorialMove", Sticks, "move"), new("Tutorial.DisplayTutorialAim", Sticks, "move, aim, hand on aim"),
        new("Tutorial.HideTutorialAim", Sticks, "move, aim"), new("Tutorial.DisplayMoveJoystick", Sticks, "move"),
        new("Tutorial.DisplayTutorialMove", Sticks, "move, hand on move"), new("Tutorial.HideTutorialMove", Sticks, "move"),
        new("Tutorial.DisplayControl true", Sticks, "move, aim"), new("Tutorial.DisplayControl false", Sticks, ""),

        new("Tutorial.ShowTipTutorial Duck!", () => TutorialTipUI.Instance!.Tip, "Duck!"), new("Tutorial.HideTipTutorial", () => TutorialTipUI.Instance!.Tip, ""),

        new("Tutorial.DisplayTutorialInteract true", OffersSeen, "hand, hand"), new("Tutorial.DisplayTutorialOnLootInteract", OffersSeen, "hand, locked"),
        new("Tutorial.EnableInteractButton", OffersSeen, "hand, "), new("Tutorial.DisplayTutorialOnEquipInteract", OffersSeen, "locked, hand"),
        new("Tutorial.DisplayTutorialInteract false", OffersSeen, ", "),

        new("Tutorial.DisplayTakeAll false", () => Bag.TakeAllButton.Node.Active, false),
        new("Tutorial.DisplayTakeAll true", () => Bag.TakeAllButton.Node.Active, true),
        new("Tutorial.AllowOnlyDoubleTapAllInventories true", () => Bag.GetInventoryViews()[0].LockDrag, true),
        new("Tutorial.AllowOnlyDoubleTapAllInventories false", () => Bag.GetInventoryViews()[0].LockDrag, false),
        new("Tutorial.BlockOverLayerHideInventory true", () => Bag.AllowOverlayClose, false),
        new("Tutorial.BlockOverLayerHideInventory false", () => Bag.AllowOverlayClose, true),

        new("Tutorial.SetItemForDropPod 0", static () => null, null), new("Tutorial.SpawnSupplyDrop DropPoint", Supplies, "rifle"),
        new("Ftue.AddTimeSpentEndDesert1", () => IsTold("RAID_Time_Spent_total"), true),
        new("Tutorial.SetFinishIntroUserProp", () => IsTold("FTUE_1_intro_complete"), true),
        new("Tutorial.FocusScoreStreak 1", Gauge, "large"), new("Tutorial.DisplayGoalRaid true", Gauge, "in its place"),
        new("Tutorial.FirstDisplayScoreStreak 1", Gauge, "large"),
    ];

    /// <summary>
    /// Saving is forbidden first, so chapters 9 and 10 change only the running game; allowing it
    /// again must bring 10 into the save. Chapter 8 is then set but not yet saved, which leaves
    /// ForceSave something to do. SetSoloRaid also changes the raid, from "desert" to "apo", so its
    /// rows check both values in one text. Chapter 4 has to be set before CheckHQFTUE can give
    /// "hq.keys", and chapter 8 is restored before the battle pass lesson.
    /// </summary>
    private Row[] AtHome =>
    [
        new("Tutorial.GiveResourceGold 70", static () => ResourceManager.Instance!.Gold.Amount, 70),
        new("Tutorial.AllowedSave false", static () => SaveManager.Instance!.CanSave, false),
        new("Ftue.SetIndexStory 9", Chapter, 9), new("Tutorial.SetIndexStory 10", Chapter, 10),
        new("Tutorial.AllowedSave true", SavedChapter, 10), new("Tutorial.SetIndexStory 8", Chapter, 8), new("Tutorial.ForceSave", SavedChapter, 8),
        new("Tutorial.SetRaid rome", Raid, "rome"), new("Ftue.SetCurrentPlayData mode_desert", Raid, "desert"),
        new("Tutorial.SetSoloRaid true", () => $"{Raid()} {GameManager.Instance!.PlayDataInfo.SoloPlay}", "apo True"),
        new("Tutorial.SetSoloRaid false", () => $"{Raid()} {GameManager.Instance!.PlayDataInfo.SoloPlay}", "apo False"),
        new("Tutorial.CleanMission", static () => MissionManager.Instance!.ListCurrentMission.Sum(static list => list.CurrentMission.Count), 0),
        new("Tutorial.CleanXpBonus", static () => LevelManager.Instance!.GetTotalXpBonus(), 0),
        new("Tutorial.AutoEquipClick12", () => Worn != _wornBefore, true),
        new("Tutorial.UpdateLoadoutInfoEvent", static () => PlayerDataManager.Instance!.LoadoutInfo[EquipmentSlotType.Weapon].InstanceId - Worn, 0),

        .. Enumerable.Range(0, 7).Select(static button => new Row($"Tutorial.FocusButton {button}",
            () => HUDManager.Instance!.TutorialButton((HUDManager.ButtonType)button)!.HasPriority, true)),

        new("Ftue.TrackEventReadyToPlayDesert1", () => IsTold("FTUE_2_ready_to_play"), true),
        new("Ftue.FirstStepTutorialLoadout", Task, "hq.open"), new("Ftue.QuitLoadout", TaskAndArmor, "hq.close in vest"), new("Ftue.StartFirstRaid", Task, "hq.raid1"),
        new("Ftue.SetIndexStory 4", Chapter, 4), new("Ftue.CheckHQFTUE", Task, "hq.keys"), new("Ftue.SetIndexStory 8", Chapter, 8),
        new("Ftue.TryStartTutorialCollectFirstRewardBP", Task, "hq.pass2"),
        new("Ftue.EndTutorialShop", static () => ShopManager.Instance!.Shop.PlayTutorialShop, false),

        new("Ftue.TrackEvent Hello", () => IsTold("Hello"), true), new("Ftue.SetTrackingEventDropDesert2", () => IsTold("FTUE_5_desert2_drop"), true),
        new("Ftue.FinishDesert2TrackEvent", () => IsTold("FTUE_6_desert2_finished"), true),
        new("Ftue.StartRaidApoTrackEvent", () => IsTold("FTUE_7_apo_drop"), true), new("Ftue.EndRaidApoTrackEvent", () => IsTold("FTUE_8_apo_finished"), true),

        new("Tutorial.FocusPlayer", static () => CameraManager.Instance!.GetCurrentCameraSetting().CameraType, CameraManager.CameraType.Main),
        new("Tutorial.FocusBuilding HQ_Shop", static () => BuildingsManager.Instance!.HasBuildingToFocus, true),
    ];

    /// <summary>
    /// The test below cuts this table by position: row 0, rows 1 to 2, rows 3 to 6, row 7, and the
    /// rest from row 8. Whoever adds or removes a row must move those ranges too, or a call is made
    /// while the wrong screen is open.
    /// </summary>
    private Row[] OnScreens =>
    [
        new("Tutorial.DisplayCustomization", static () => UIManager.Instance!.GetScreen<PlayerCustomizationScreen>()!.IsOpen, true),
        new("Tutorial.DisplayCancelRaid false", CanCancel, false), new("Tutorial.DisplayCancelRaid true", CanCancel, true),
        new($"Tutorial.ShowTutorialOnUpgrade {Dash}", IsPointing<SkillTreeScreen>, true), new($"Tutorial.HideTutorialOnUpgrade {Dash}", IsPointing<SkillTreeScreen>, false),
        new($"Ftue.ShowTutorialOnUpgrade {Dash}", IsPointing<SkillTreeScreen>, true), new($"Ftue.HideTutorialOnUpgrade {Dash}", IsPointing<SkillTreeScreen>, false),
        new("Ftue.SelectFirstRewardAvailable", IsPointing<BattlePassScreen>, true), new("Ftue.StartDisplayTutorialOnWeapon", IsPointing<PlayerStashScreen>, true),
        new("Ftue.StartDisplayTutorialOnArmor", OpenShelf, ItemType.Armor),
    ];

    [Fact]
    public void In_a_raid_each_call_does_what_it_says()
    {
        // With this setting at 0 the start scene leads into the first lesson, which the wait below
        // relies on.
        Prefs.Set("avoid_ftue", 0);
        Scenes.Load(GameScenes.Start);
        Until(() => Task() as string == "intro.move", "The first lesson");
        Frame(128);
        Make(InRaids);
    }

    [Fact]
    public void At_home_each_call_does_what_it_says()
    {
        StartTaught();
        // The bonus and the shop flag give CleanXpBonus and EndTutorialShop something to change.
        // Without them the total would already be 0 or the flag false, and Make would report that
        // the call has nothing to do. They come after StartTaught because it loads the game anew.
        LevelManager.Instance!.AddXpBonus("Kills", XPType.Kills, 5);
        ShopManager.Instance!.Shop.PlayTutorialShop = true;
        _wornBefore = Worn;
        Make(AtHome);
    }

    [Fact]
    public void On_screens_each_call_does_what_it_says()
    {
        StartTaught();
        var screens = UIManager.Instance!;
        // No screen is opened for this row, because opening the customization screen is the very
        // effect of its call. Later rows need their screen open beforehand, and it is hidden again
        // before the next one is shown.
        Make(OnScreens[..1]);
        screens.GetScreen<PlayerCustomizationScreen>()!.Hide();
        screens.ShowPopup<MatchIntroScreen>();
        Make(OnScreens[1..3]);
        screens.GetScreen<MatchIntroScreen>()!.Hide();
        screens.ShowPopup<SkillTreeScreen>();
        Make(OnScreens[3..7]);
        screens.GetScreen<SkillTreeScreen>()!.Hide();
        BuildingsManager.Instance!.Buildings.SetStateBuilding(BuildingsManager.BuildingMissionBoardId, Building.BuildingState.Open);
        screens.ShowPopup<BattlePassScreen>();
        Make(OnScreens[7..8]);
        screens.GetScreen<BattlePassScreen>()!.Hide();
        screens.ShowPopup<PlayerStashScreen>();
        Make(OnScreens[8..]);
    }

    /// <summary>
    /// Needs no running game: building the tables only creates the rows, and their reads of the
    /// game wait inside the lambdas. Keep it so when adding rows.
    /// </summary>
    [Fact]
    public void Every_call_that_there_is_was_made_here()
    {
        // The other calls are tried elsewhere: the one for the bag's lesson in BagTests, those for gates in LessonTests.
        string[] made = [.. InRaids.Concat(AtHome).Concat(OnScreens).Select(static row => row.Call.Split(' ')[0]), "Tutorial.DisplayTutorialDoubleTap"];
        // Names come from the interfaces by reflection and get the prefix that lessons use, while
        // a row's arguments are cut off at the first space: "Tutorial.SetRaid rome" counts as
        // "Tutorial.SetRaid". A method added to either interface therefore fails this test until a
        // row calls it.
        var all = typeof(ITutorialCalls).GetMethods().Select(static call => $"Tutorial.{call.Name}")
            .Concat(typeof(IFtueCalls).GetMethods().Select(static call => $"Ftue.{call.Name}"));
        Assert.Empty(all.Except(made));
    }

    [Fact]
    public void Nothing_that_a_lesson_has_locked_stays_locked_after_its_raid()
    {
        StartRaid();
        var before = (Sticks(), OffersSeen(), Bag.AllowOverlayClose, Bag.GetInventoryViews()[0].LockDrag);
        // The five calls go out as one batch, as a lesson with several calls would send them, and
        // nothing here takes them back.
        Scenes.Find<ManageTutorial>()!.Raise(
        [
            "Tutorial.DisplayTutorialAim", "Tutorial.ShowTipTutorial Duck!", "Tutorial.DisplayTutorialOnLootInteract", "Tutorial.BlockOverLayerHideInventory true",
            "Tutorial.AllowOnlyDoubleTapAllInventories true",
        ]);
        // Shows that the calls did change the state. Otherwise the comparison after the second
        // start would pass without proving anything.
        Assert.NotEqual(before, (Sticks(), OffersSeen(), Bag.AllowOverlayClose, Bag.GetInventoryViews()[0].LockDrag));
        MultiplayerManager.Instance!.DisconnectAndReturnToLobby();
        Until(() => IsAtHome, "The way home");
        StartRaid();
        // The tip is compared with an empty text on its own, since it isn't part of the state
        // noted at the start.
        Assert.Equal((before, ""), ((Sticks(), OffersSeen(), Bag.AllowOverlayClose, Bag.GetInventoryViews()[0].LockDrag), TutorialTipUI.Instance!.Tip));
    }

    /// <summary>
    /// Makes two rows, on and then off. The component must be hidden when the first is run, and it
    /// is hidden again after the second.
    /// </summary>
    private static Row[] Switch<T>(string call) where T : Component => [new($"Tutorial.{call} true", IsShown<T>, true), new($"Tutorial.{call} false", IsShown<T>, false)];

    /// <summary>
    /// Makes the calls one by one and stops at the first that fails. Values are compared boxed, so
    /// the type counts as well: a long 10 isn't equal to an int 10.
    /// </summary>
    private void Make(Row[] rows)
    {
        foreach (var (call, seen, after) in rows)
        {
            // The expected state must not be there yet, or the row would pass even if the call did
            // nothing.
            if (!IsSoAnyway(call)) Assert.False(Equals(seen(), after), $"{call} has nothing to do.");
            Scenes.Find<ManageTutorial>()!.Raise([call]);
            // Waits at most 200 frames for effects that come late. An effect that is there at once
            // costs no frame.
            for (var frame = 0; frame < 200 && !Equals(seen(), after); frame++) Frame();
            // The call is part of both pairs only so that a failure message names it.
            Assert.Equal((call, after), (call, seen()));
        }
    }

    /// <summary>Whether <c>After</c> may be there even before the call is made. One of these calls has no effect of its own until the next call, and the
    /// other's effect is there anyway.</summary>
    private static bool IsSoAnyway(string call) => call.Contains("SetItemForDropPod") || call.Contains("UpdateLoadoutInfoEvent");

    /// <summary>Starts at home with a player who has finished all lessons.</summary>
    private void StartTaught()
    {
        // The progress is set in a first raid, saved, and read back by loading the start scene
        // again. Saving must be allowed before Save is called, for a new player's lessons can
        // forbid it.
        Prefs.Set("avoid_ftue", 0);
        Scenes.Load(GameScenes.Start);
        Until(() => Q.IsPlaying && Q.FP.Exists(Q.Me), "The first raid");
        PlayerDataManager.Instance!.PlayedFTUE = BattlePassManager.Instance!.BattlePassTutorialDone = true;
        GameManager.Instance!.SetStoryIndex(Story.LastChapter);
        SaveManager.Instance!.SetCanSave(true);
        SaveManager.Instance.Save();
        Scenes.Load(GameScenes.Start);
        Frame(3);
        Until(() => IsAtHome, "The headquarters");
        Frame(200);
    }

    private static object Chapter() => GameManager.Instance!.StoryIndex;
    private static object SavedChapter() => (int)SaveManager.SaveObject.Save["IndexStory"]!;
    private static object Raid() => GameManager.Instance!.PlayData.RaidId;
    /// <summary>
    /// Gives null while the managers or the mission are still missing, so a test can ask for it
    /// from the first frame of a loading scene.
    /// </summary>
    private static object? Task() => MissionManager.Instance?.Missions?.CurrentStoryMission?.IdMission;
    /// <summary>
    /// Joins both facts so that Make waits until both are true, as in "hq.close in vest". Without
    /// armour the text ends after "in".
    /// </summary>
    private static object TaskAndArmor() => $"{Task()} in {ItemConfigs.ConfigOf(EquipmentSlots.ItemOf(Q.FP, Q.Me, EquipmentSlotType.Armor))?.Name}";
    private static object IsShown<T>() where T : Component => Scenes.Find<T>() != null;
    /// <summary>
    /// A mark may exist and be switched off, so only one that is active together with all its
    /// parents counts.
    /// </summary>
    private static object IsPointing<T>() where T : UIScreen => UIManager.Instance!.GetScreen<T>()!.Node.AllInChildren<PointingMark>().Any(static mark => mark.Node.ActiveInTree);
    /// <summary>
    /// Null if the open tab isn't a stash tab, which then simply differs from the expected item
    /// type.
    /// </summary>
    private static object? OpenShelf() => (UIManager.Instance!.GetScreen<PlayerStashScreen>()!.StashView.TabController.CurrentTabObject as StashTab)?.ItemType;
    private static object CanCancel() =>
        UIManager.Instance!.GetScreen<MatchIntroScreen>()!.Node.AllInChildren<JuicyButton>().Any(static button => button is { Caption: "Cancel", Node.ActiveInTree: true });

    /// <summary>
    /// Lists what is active in a fixed order, each stick before its hand. With both sticks and the
    /// aiming hand the text is "move, aim, hand on aim"; with none it is empty. The rows compare
    /// the whole text, so a stick too many fails as well.
    /// </summary>
    private static object Sticks()
    {
        var controls = PlayerControlsManager.Instance!;
        return Names((controls.MovementJoystick.Node.Active, "move"), (controls.MovementJoystickTutorial.Active, "hand on move"),
            (controls.AimJoystick.Node.Active, "aim"), (controls.AimJoystickTutorial.Active, "hand on aim"));
    }

    /// <summary>The state of the two buttons that offer the player an action in a raid. The lower button comes first.</summary>
    private static object OffersSeen()
    {
        var offers = InteractionPrompts.Instance!;
        return $"{State(offers.ContextualActionButton)}, {State(offers.SecondContextualActionButton)}";

        // A lock is named before a hand. If the lower button has the hand and the other is locked,
        // the result is "hand, locked"; if neither has anything, only the separator ", " remains.
        static string State(ContextualActionButtonController offer) =>
            Names((!offer.JuicyButton.Interactable, "locked"), (offer.TutorialFinger.Active, "hand"));
    }

    /// <summary>All items in the supply pods.</summary>
    private static object Supplies()
    {
        // Collects over all pods, so the expected "rifle" means one item in total: a second rifle,
        // in whichever pod, would give "rifle, rifle". Before the drop the text is empty.
        List<string> found = [];
        foreach (var pod in Scenes.FindAll<ItemContainerDropView>())
            foreach (var item in Q.FP.Heap.List(Q.FP.Ref<Inventory>(pod.Entity).InventoryItems)) found.Add(ItemConfigs.ConfigOf(item)!.Name);
        return string.Join(", ", found);
    }

    /// <summary>
    /// Looks only at the direct children of the display's first child, and finds the arrow by its
    /// name. Renaming it or nesting it deeper makes this false.
    /// </summary>
    private static object HasArrow() => Goal.Node.Children[0].Children.Any(static part => part is { Name: "Arrow", ActiveInTree: true });
    /// <summary>
    /// Reads the scale of that same first child. Exactly 1.5 still counts as "in its place".
    /// </summary>
    private static object Gauge() => Goal.Node.Children[0].LocalScale.X > 1.5f ? "large" : "in its place";

    private static object IsTold(string name)
    {
        // Events are written out first, because the check reads the file. The quotes around the
        // name keep "Hello" from matching a longer name. Of several matching lines the last
        // decides, and it doesn't count if it contains "false" or a closing value of 0, so an
        // event with such a value is treated as not told.
        Services.Analytics.Flush();
        return Files.Read("analytics.jsonl")!.Split('\n').LastOrDefault(line => line.Contains($"\"{name}\"")) is { } line && !line.Contains("false") && !line.Contains(":0}");
    }

    /// <summary>
    /// Keeps the order of the arguments and leaves out what is false; if nothing is true, the text
    /// is empty.
    /// </summary>
    private static string Names(params (bool IsSo, string Name)[] states) => string.Join(", ", states.Where(static state => state.IsSo).Select(static state => state.Name));
}
