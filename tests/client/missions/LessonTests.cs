using System.Numerics;
using Draskel.Online;

namespace Draskel.Client.Tests;

public sealed class LessonTests : PlayedTest
{
    private static Mission? Task => MissionManager.Instance is { Missions: { } missions } ? missions.CurrentStoryMission : null;
    private static int Chapter => GameManager.Instance!.StoryIndex;

    public LessonTests() => Prefs.Set("avoid_ftue", 0);

    /// <summary>The newcomer is a robot that plays like a person without any knowledge of the game.</summary>
    [Fact]
    public void A_newcomer_finds_his_way_from_the_first_step_to_his_first_real_raid()
    {
        Scenes.Load(GameScenes.Start);
        var player = new BeginnerRobot(Input);
        Until(() => Task is MissionKillPracticeTarget || Play(player), "The range");
        Assert.True(IsWall(new(0, -24)));
        var targets = 0;
        PracticeTargetView.OnKillTargetByLocalPlayer.Subscribe(Q.Game, () => targets++);
        Until(() => Task is MissionPickUpItem || Play(player), "The rifle");
        Assert.Equal(2, targets);
        Assert.Equal(0, PlayerStatisticsManager.Instance!.LocalPlayersCurrentRaidStatistics.Kills);
        Input.Keys.Clear();
        Until(() => Pointed.Any(), "Its offer");
        Frame(10);
        Assert.Equal(["Equip"], Pointed);
        Assert.False(InteractionPrompts.Instance!.CompareButton.IsShown);

        // The player can't run past the rifle: without it there is no way on.
        Assert.Equal((false, true), (IsWall(new(0, -24)), IsWall(new(0, -10))));
        Until(() => Task is MissionKillEnemies || Play(player), "The rifle in his hands");
        Frame(8);
        Assert.False(IsWall(new(0, -10)));
        Assert.Equal("rifle", WornAs(EquipmentSlotType.Weapon));

        // The old pistol at the player's feet isn't offered. One more press would undo the exchange.
        Frame(64);
        Assert.False(InteractionPrompts.Instance!.ContextualActionButton.IsShown);
        Until(() => Task is MissionCallDraskel || Play(player), "The way out");
        Assert.Equal(2, Scenes.FindAll<PracticeTargetView>().Count(target => Q.FP.IsDead(target.Entity)));
        Frame(2);
        Assert.True(Scenes.Find<ExitCompass>()!.Compass.ActiveInTree);

        // The player comes home with his best weapon, and learns with a vest how items are put on.
        Until(() => Task?.IdMission == "hq.vest" || Play(player), "The vest");
        Until(() => Task?.IdMission == "hq.close" || Play(player), "The end of that lesson");
        Assert.Equal("vest", WornAs(EquipmentSlotType.Armor));
        for (var second = 0; second < 300 && !(Chapter == 2 && Q.IsPlaying); second++)
            for (var i = 0; i < 64; i++) _ = Play(player);
        Assert.Equal((2, "desert_FTUE"), (Chapter, GameManager.Instance!.PlayData.RaidId));
    }

    /// <summary>He may already have chosen one in the settings of the first raid.</summary>
    [Theory]
    [InlineData("", true)]
    [InlineData("Nora", false)]
    public void A_newcomer_is_asked_for_his_name_only_if_he_has_none(string name, bool isAsked)
    {
        StartAt(0, _ =>
        {
            if (name != "") Assert.True(Await(SocialManager.Instance!.TrySetUsername(name)));
        });
        Until(static () => UIManager.Instance?.GetScreen<PlayerCustomizationScreen>() is { IsOpen: true }, "The looks");
        Press("Done");
        Frame(30);
        var naming = UIManager.Instance!.GetScreen<ChooseNameScreen>()!;
        Assert.Equal(isAsked, naming.IsOpen);
        if (isAsked) naming.Hide();
        Until(() => Chapter == (int)Accounts.Chapter.Loadout, "The next lesson");
    }

    [Fact]
    public void A_newcomers_first_picture_keeps_its_title_and_his_first_raid_shows_no_clock_even_for_a_moment()
    {
        Scenes.Load(GameScenes.Start);
        Until(() =>
        {
            var pictures = Scenes.FindAll<LoadingCover>().Count(static cover => cover.Node.Children[0].ActiveInTree);
            if (InitializationManager.Instance is { SplashCanvasGroup.Alpha: < 1 }) Assert.InRange(pictures, 0, 1);
            if (pictures == 0 && HUDManager.Instance is { InRaidHUD.Node: { ActiveInTree: true } raid })
                Assert.False(raid.InChildren<RaidTimer>(inactive: true)!.Node.ActiveInTree);
            return Task != null;
        }, "The first step");
    }

    [Fact]
    public void Who_falls_in_his_first_lesson_begins_it_anew_and_nothing_is_left_of_the_first_try()
    {
        Scenes.Load(GameScenes.Start);
        Until(() => TutorialTipUI.Instance is { Tip.Length: > 0 }, "The first tip");
        var end = UIManager.Instance!.GetScreen<HUDGameOver>()!;
        MultiplayerManager.Send(new UnaliveCommand { Entity = Q.Me });
        Until(() => end.FinalButton.Active, "His end");
        Frame(20);
        Assert.Equal("", TutorialTipUI.Instance!.Tip);

        end.Disconnect();
        Until(() => Q.IsPlaying && Q.FP.Exists(Q.Me) && !UIManager.Instance.IsCovered, "The second try");
        Frame(200);
        Assert.Equal((false, "intro.move"), (end.IsOpen, Task?.IdMission));
        Assert.Single(ScreenPinsManager.Instance!.Node.AllInChildren<ScreenPinController>());
    }

    /// <summary>A player who restarts the program goes on with his chapter's task.</summary>
    [Fact]
    public void Each_chapter_goes_on_where_the_player_left_it()
    {
        string[] tasks = ["hq.open", "hq.raid1", "hq.skill", "hq.keys", "hq.map", "hq.apo", "hq.shop"];
        Scenes.Load(GameScenes.Start);
        Until(() => Q.IsPlaying && Q.FP.Exists(Q.Me), "The first raid");
        PlayerDataManager.Instance!.PlayedFTUE = true;
        SaveManager.Instance!.SetCanSave(true);
        LevelManager.Instance!.AddXPDirect(1000);
        for (var chapter = 1; chapter <= tasks.Length; chapter++)
        {
            GameManager.Instance!.SetStoryIndex(chapter);
            if (chapter == 5) GameManager.Instance.UnlockWorld("apo");
            SaveManager.Instance!.Save();
            Scenes.Load(GameScenes.Start);
            Frame(3);
            Until(() => IsAtHome && Task?.IdMission == tasks[chapter - 1], $"The task of chapter {chapter}");

            // In this chapter the player can't open his stash. If he has no weapon, the game equips one for him.
            if (chapter == 2) Until(() => !EquipmentSlots.ItemOf(Q.FP, Q.Me, EquipmentSlotType.Weapon).IsNull(), "A weapon from the stash");
        }

        // A lesson that the player leaves twice counts as learnt. Then the next one begins.
        for (var visit = 0; visit < 2; visit++)
        {
            UIManager.Instance!.ShowPopup<ShopUI>();
            Frame(64);
            UIManager.Instance.GetScreen<ShopUI>()!.Hide();
        }
        Frame(64 * 12);
        Assert.Equal((Story.LastChapter, "hq.pass"), (Chapter, Task?.IdMission));
        Assert.DoesNotContain(UIManager.Instance!.GetScreen<ShopUI>()!.GetCategoryUI(ShopCategory.DailyDeal)!.Slots, static slot => slot.IsLocked);
    }

    [Fact]
    public void Who_leaves_the_very_first_raid_begins_it_anew()
    {
        Scenes.Load(GameScenes.Start);
        Until(static () => Q.IsPlaying && Task != null, "The first task");
        var left = Q.Game;
        var first = Task!.IdMission;
        var settings = UIManager.Instance!.GetScreen<SettingsScreen>()!;
        settings.Show();
        Frame(64);
        Press("Start over");
        Frame(64);
        UIManager.Instance.GetScreen<DialogScreen>()!.Node.AllInChildren<JuicyButton>().Single(static answer => answer.Caption == "Start over").Clicked.Raise();
        Until(() => Q.IsPlaying && Q.Game != left && Task != null, "The first task once more");
        Assert.Equal((0, first, false), (Chapter, Task!.IdMission, settings.IsOpen));

        // Only the raid of the first lesson starts over when the player leaves it. In all other raids the button has another caption.
        GameManager.Instance!.PlayDataInfo.SetCurrentPlayData("desert_FTUE");
        settings.Show();
        Frame(64);
        Press("Leave the raid");
    }

    /// <summary>Before his first raid the player can also press the friends' button. All other buttons except "Play" are blocked.</summary>
    [Fact]
    public void Whom_a_friend_awaits_can_ask_for_him_before_his_first_raid()
    {
        StartAt(chapter: 2);
        Until(static () => HUDManager.Instance?.TutorialButton(HUDManager.ButtonType.PlayButton) is { IsShown: true }, "The hand on \"Play\"");
        var friends = UIManager.Instance!.GetScreen<SocialScreen>()!;
        Input.Mouse = UiCamera.ToScreen(Scenes.Find<FriendsButton>()!.Node.Position);
        Frame(64);
        Input.LeftButton = true;
        Frame(3);
        Input.LeftButton = false;
        Frame(20);
        Assert.True(friends.IsOpen);
    }

    /// <summary>The shop and the next map wait for the keycard, which not every player finds.</summary>
    [Theory]
    [InlineData(2, 4, "hq.keys")]
    [InlineData(3, 5, "hq.map_anyway")]
    public void Who_searches_long_enough_for_a_key_card_goes_on_without(int raids, int chapter, string task)
    {
        StartAt(chapter: 4, game =>
        {
            game.PlayDataInfo.SetCurrentPlayData("desert");
            for (var raid = 0; raid < raids; raid++) game.EndSearch(hasKeyCard: false);
        });
        Until(() => IsAtHome && Task != null, "What comes next");
        Assert.Equal((chapter, task, chapter == 4), (Chapter, Task!.IdMission, GameManager.Instance!.IsWorldLock("apo")));
        if (chapter == 4)
        {
            var (lessons, game) = (FTUEDialogueMissionManager.Instance!, GameManager.Instance);
            Assert.Equal((true, false), (lessons.DisplayInfoKeyCard(), lessons.DisplayInfoKeyCard()));

            // The keycard on a friend's map isn't the one that this player needs.
            Assert.True(game.SeeksKeyCard);
            game.PlayDataInfo.SetCurrentPlayData("rome");
            Assert.False(game.SeeksKeyCard);
            return;
        }

        // A newcomer who follows the game's hints finds the new map.
        var player = new BeginnerRobot(Input);
        Until(() => Chapter == 6 || Play(player), "The choice of the new map");
        Assert.Equal("apo", GameManager.Instance!.PlayData.RaidId);
        Assert.DoesNotContain(Scenes.FindAll<PointingMark>(), static mark => mark.Node.ActiveInTree);
    }

    [Fact]
    public void Who_takes_the_arrows_to_the_new_map_has_chosen_it_too()
    {
        StartAt(chapter: 5, static game => game.UnlockWorld("apo"));
        Until(() => IsAtHome && Task?.IdMission == "hq.map", "The choice of the new map");
        Scenes.Find<SelectedPlayDataDisplay>()!.Next();
        Until(() => Task?.IdMission == "hq.apo", "The raid there");
        Assert.Equal((6, "apo"), (Chapter, GameManager.Instance!.PlayData.RaidId));
    }

    /// <summary>A leader takes the player to a new map. The tasks to find a keycard and to choose this map are skipped: otherwise, he would be asked for them
    /// for ever, and never see the shop.</summary>
    [Theory]
    [InlineData(4, "hq.keys", "rome")]
    [InlineData(5, "hq.map", "apo")]
    public void Whose_leader_takes_him_to_a_new_map_needs_neither_a_key_card_nor_a_choice(int chapter, string alone, string raid)
    {
        StartAt(chapter, game =>
        {
            if (chapter == 5) game.UnlockWorld(raid);
        });
        Until(() => IsAtHome && Task?.IdMission == alone, "What he has to do alone");
        Follow(raid);
        Until(() => Task?.IdMission == "hq.apo", "The raid there");

        // No hand points to a choice that only the leader has.
        var maps = UIManager.Instance!.GetScreen<RaidSelectionScreen>()!;
        maps.Show();
        Frame(30);
        Assert.DoesNotContain(Scenes.FindAll<PointingMark>(), static mark => mark.Node.ActiveInTree);
        maps.Hide();
        Frame(30);
        Assert.DoesNotContain(Scenes.FindAll<PointingMark>(), static mark => mark.Node.ActiveInTree);
        MainThread.Post(static () => MainThread.Forget(SocialManager.Instance!.Squad.LeaveSquad(), "Leaving"));
        Until(() => Task?.IdMission == alone, "What he has to do alone again");
    }

    /// <summary>The player follows a leader to a new map, and learns his first skill only then. Afterwards, he must not be asked to look for a
    /// keycard.</summary>
    [Fact]
    public void Who_learns_his_skill_beside_his_leader_is_asked_for_no_key_card_either()
    {
        StartAt(chapter: 3);
        Until(static () => IsAtHome && Task?.IdMission == "hq.skill", "The lesson");
        Follow("rome");
        Task!.CompleteMission();
        Task!.CompleteMission();
        Until(static () => Task != null, "What comes next");
        Assert.Equal((4, "hq.apo"), (Chapter, Task!.IdMission));
    }

    /// <summary>The player is told where the next keycard lies, however soon he closes the skills' screen.</summary>
    [Fact]
    public void Who_has_learnt_his_skill_hears_where_the_next_key_card_lies()
    {
        StartAt(chapter: 3);
        Until(static () => IsAtHome && Task?.IdMission == "hq.skill", "The lesson");
        var skills = UIManager.Instance!.GetScreen<SkillTreeScreen>()!;
        skills.Show();
        Until(static () => Task?.IdMission == "hq.skill2", "The open skills");
        Task!.CompleteMission();
        Frame(20);
        skills.Hide();
        Until(static () => DialogueManager.Instance!.Current is { Text: var words } && words.Contains("keycard"), "The words");
        Assert.Equal("hq.keys", Task?.IdMission);
    }

    [Fact]
    public void Who_follows_a_friend_into_his_first_raid_is_told_how_to_get_out_too()
    {
        StartAt(chapter: 2);
        Until(static () => IsAtHome && !EquipmentSlots.ItemOf(Q.FP, Q.Me, EquipmentSlotType.Weapon).IsNull(), "His weapon");
        Follow("rome");
        var (help, social) = (UIManager.Instance!.GetScreen<HelperScreen>()!, SocialManager.Instance!);
        HUDManager.Instance!.ToggleReadyButton();
        Assert.Equal((true, false), (help.IsOpen, social.Matchmaking.IsReady));
        help.ContinueFTUE();
        Until(() => social.Matchmaking.IsReady, "His word");
        Assert.Equal("rome", GameManager.Instance!.PlayData.RaidId);

        // Without a leader the player sets out at once, so the button doesn't say "Ready" any more.
        social.Matchmaking.SetReadyStatus(false);
        Frame(40);
        HUDManager.Instance.ToggleReadyButton();
        Until(() => help.IsOpen, "The lesson again");
        MainThread.Post(static () => MainThread.Forget(SocialManager.Instance!.Squad.LeaveSquad(), "Leaving"));
        Until(() => social.Squad.IsLeader, "Nobody to follow");
        Assert.DoesNotContain(help.Node.AllInChildren<JuicyButton>(), static button => button.Caption == "Ready");
    }

    [Fact]
    public void Who_has_fallen_hears_no_more_of_the_way_out_that_his_mate_opens()
    {
        StartFirstRaid();
        var (talk, opened) = (DialogueManager.Instance!, new EventScoreReach { TeamId = Q.FP.Ref<PlayerLink>(Q.Me).TeamId, Type = TypeScoreStreak.Extract });
        talk.ForceHideDialogue();
        SimulationEvents.Raise(opened);
        Assert.Equal(GameAssets.Only<StoryScript>().GoToFirstExtractDialogue.Text, talk.Current?.Text);
        MultiplayerManager.Send(new UnaliveCommand { Entity = Q.Me });
        Until(() => UIManager.Instance!.GetScreen<HUDGameOver>() is { FinalButton.Active: true }, "His end");
        Assert.Null(talk.Current);
        SimulationEvents.Raise(opened);
        Assert.Null(talk.Current);
    }

    [Fact]
    public void What_is_said_of_the_first_loot_waits_for_the_new_level()
    {
        StartFirstRaid();
        LevelManager.Instance!.AddXpBonus("Kills", XPType.Kills, 150);
        Q.FP.Ref<PlayerCharacter>(Q.Me).Extracted = true;
        Until(() => PlayerStatisticsManager.Instance!.LocalPlayersGameStatistics.RaidCompleted == 1, "His flight");
        var (screens, talk) = (UIManager.Instance!, DialogueManager.Instance!);
        screens.ShowPopup<ExploreSuccessPopup>();
        var (success, levelUp) = (screens.GetScreen<ExploreSuccessPopup>()!, screens.GetScreen<LevelUpScreen>()!);
        Until(() => levelUp.CanContinue, "The new level");
        Assert.Null(talk.Current);
        levelUp.ContinueXP();
        Until(() => success.FinalButton.Active, "The last button");
        Frame(64);
        Assert.Equal(GameAssets.Only<StoryScript>().FirstEndScreenLoot.Text, talk.Current?.Text);

        // The dialogue may still be open on the next page, and must not cover the list of what was sold.
        var box = (UiRect)Assert.Single(Scenes.FindAll<DialogueBox>(), static box => box.Node.ActiveInTree).Node;
        var sold = (UiRect)Below(success.Node).Single(static part => part.Name == "Sold");
        Assert.False(ScreenPinController.RectOverlaps(sold, box, out _, 0, 0));

        static IEnumerable<Node> Below(Node node) => node.Children.SelectMany(Below).Prepend(node);
    }

    private static string? WornAs(EquipmentSlotType slot) => ItemConfigs.ConfigOf(EquipmentSlots.ItemOf(Q.FP, Q.Me, slot))?.ItemId;

    private static IEnumerable<string> Pointed => Scenes.FindAll<ContextualActionButtonController>()
        .Where(static offer => offer is { ActionText: "Loot" or "Equip", TutorialFinger.ActiveInTree: true }).Select(static offer => offer.ActionText);

    private bool Play(BeginnerRobot player)
    {
        player.Step();
        Frame();
        return false;
    }

    /// <summary>Whether there is a wall at chest height.</summary>
    private static bool IsWall(Vector2 place) =>
        Q.FV.Physics.LineCast(new Vector3(place.X, 1, place.Y - 2).ToFixed(), new Vector3(place.X, 1, place.Y + 2).ToFixed(), Layers.Solid, QueryOptions.Solid, out _);

    /// <summary>Joins the squad of a friend, who then chooses this raid.</summary>
    private void Follow(string raid)
    {
        var lin = Backend.Enter("Lin");
        var squad = OpenSquad(lin);
        MainThread.Post(() => MainThread.Forget(SocialManager.Instance!.Squad.JoinSquad(squad.Id), "Joining"));
        Until(static () => SocialManager.Instance!.Squad.Members.Count > 1, "The squad");
        lin.SendPartyData(squad.Id, PartyMessage.OpcodeSetSelectedRaid, PartyBody.Write(new { raidID = raid, soloMode = false }));
        Until(() => GameManager.Instance!.PlayData.RaidId == raid, "The leader's choice");
    }

    /// <summary>Starts the program for a player whose story has reached <c>chapter</c>. <c>prepare</c> changes his progress before it is saved.</summary>
    private void StartAt(int chapter, Action<GameManager>? prepare = null)
    {
        Scenes.Load(GameScenes.Start);
        Until(() => Q.IsPlaying && Q.FP.Exists(Q.Me), "The first raid");
        PlayerDataManager.Instance!.PlayedFTUE = true;
        GameManager.Instance!.SetStoryIndex(chapter);
        prepare?.Invoke(GameManager.Instance);
        SaveManager.Instance!.SetCanSave(true);
        SaveManager.Instance.Save();
        Scenes.Load(GameScenes.Start);
        Frame(3);
    }

    /// <summary>Starts a new player's first raid, and then sets the chapter in which the way out is explained.</summary>
    private void StartFirstRaid()
    {
        Scenes.Load(GameScenes.Start);
        Until(() => Q.IsPlaying && Q.FP.Exists(Q.Me), "The first raid");
        Frame(64);
        GameManager.Instance!.SetStoryIndex(2);
    }
}
