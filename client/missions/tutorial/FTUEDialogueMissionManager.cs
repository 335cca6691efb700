using static Draskel.Accounts.Chapter;

namespace Draskel.Client;

/// <summary>Leads new players through their first lessons, chapter by chapter of the story. What is said and asked stands in <c>content/story</c>.
/// Nobody can get stuck: a lesson that was left comes again, and one that was left twice counts as learnt.</summary>
public sealed partial class FTUEDialogueMissionManager : Manager<FTUEDialogueMissionManager>, IFtueCalls
{
    private const int MostTries = 2;

    /// <summary>Seconds. How long after a screen has closed the player is reminded of the next step, and how soon this is tried again while something else is
    /// shown to him.</summary>
    private const float RemindsAfter = 2.5f, LooksAgainAfter = .5f;

    private readonly Dictionary<TriggerAction, StoryTrigger> _steps = [];
    private int _tries;
    private bool _isAskedToFollow;
    private Coroutine? _waiting;

    private static StoryScript Script => GameAssets.Only<StoryScript>();
    private static UIManager Screens => UIManager.Instance!;
    private static Mission? Task => MissionManager.Instance?.CurrentStoryMission;
    private static Chapter Chapter => GameManager.Instance!.Chapter;

    /// <summary>True: the player gets no lessons.</summary>
    private static bool IsOff => GameManager.Instance is not { AvoidFTUE: false };
    private static bool IsInHeadquarters => GameManager.IsAtHome && Scenes.Find<Lobby>() != null;

    /// <summary>Whether a friend takes the player to a new map before he has opened one himself. There, he finds no keycard and can't choose another
    /// map.</summary>
    private static bool IsTakenAlong => SocialManager.Instance is { Squad.IsLeader: false }
        && (Chapter == NextMap || Chapter == KeyCard && GameManager.Instance!.IsCurrentWorldLocked());

    private static bool IsCalm => Screens is { AnimationIconOngoing: false } && !Screens.IsUIOpen();

    /// <summary>Starts what the story wants next from the player, whenever he comes home.</summary>
    public void CheckHQFTUE()
    {
        if (IsOff) return;
        EndSteps();
        if (Chapter == KeyCard && !GameManager.Instance!.IsWorldLock(1)) SetIndexStory((int)NextMap);
        _isAskedToFollow = IsTakenAlong;
        switch (_isAskedToFollow ? NextRaid : Chapter)
        {
            case Loadout: Check(Script.OpenLoadoutMission); break;
            case FirstRaid: StartFirstRaid(); break;
            case Skills: _waiting = Run(AskWhenCalm(Script.OpenSkillTreeMission)); break;

            // Waits until no screen is open. The player has just learnt a skill, and a line would end when the screen with the skills closes.
            case KeyCard: _waiting = Run(AskWhenCalm(Script.StartRaidForKeys)); break;

            case NextMap:
                Check(GameManager.Instance!.IsGift(1) ? Script.SelectRaidWithoutCard : Script.GoToSelectRaidMission);
                PointAtNextMap(null);
                break;
            case NextRaid: Check(Script.StartRaidApoMission); break;
            case Shopping: _waiting = Run(AskIntoShop()); break;
            case Over: _waiting = Run(AskToBattlePass()); break;
        }
    }

    /// <summary>Notifies the player once of a map that has opened, even if he gets no lessons. Its mark at home stays until he looks at it. The first keycard has
    /// a lesson of its own.</summary>
    public void AnnounceMaps()
    {
        var game = GameManager.Instance!;
        if (game.NewWorld is not { } map)
        {
            Run(TellIf(Script.EasierMap, game.TakeManyFalls));
            return;
        }
        var isGift = game.HasUnseenGift();
        if (!isGift && Chapter == NextMap) return;
        Run(isGift ? TellIf(Script.NextMapWithoutCard, IsNews) : Celebrate(map, IsNews));

        // Called right before the line is shown, since the player may have left for another raid before.
        bool IsNews() => game.TellOfWorld(map.RaidId);

        static IEnumerator<Wait> TellIf(Dialogue line, Func<bool> isDue)
        {
            yield return Wait.Seconds(1);
            yield return Wait.Until(static () => IsCalm || !IsInHeadquarters);
            if (IsInHeadquarters && isDue()) Say(line, first: true);
        }
    }

    /// <summary>Shows a banner for a new map, the greatest reward of all. The notification after it leads to the list of raids.</summary>
    private static IEnumerator<Wait> Celebrate(PlayData map, Func<bool> isUntold)
    {
        const float seconds = 2.5f;
        yield return Wait.Until(static () => IsCalm || !IsInHeadquarters);
        var isNew = GameManager.Instance!.HasNewWorld;
        if (!IsInHeadquarters || !isNew() || !isUntold()) yield break;
        HUDManager.Instance?.UnlockFeatureUI.ShowUnlockFeature(map.Title, seconds);
        UIManager.Notify(null, $"{map.Title} is open", "Your keycard has opened a new map",
            Screens.ShowPopup<RaidSelectionScreen>, isTrue: isNew);
    }

    public void SetIndexStory(int index)
    {
        _tries = 0;
        HUDManager.Instance?.StopPointing();
        HideFinger();
        GameManager.Instance!.SetStoryIndex(index);
    }

    public void FirstStepTutorialLoadout() => Check(Script.OpenLoadoutMission);

    /// <summary>Ends the lesson about the loadout, however the player has put his weapon on. Armor and a quick item are put on while he watches. Otherwise, he
    /// would go into the raid without them.</summary>
    public void QuitLoadout()
    {
        HideFinger();
        PlayerDataManager.Instance!.Belongings.EquipBest(EquipmentSlotType.Armor, EquipmentSlotType.Action1);
        Check(Script.MissionCloseLoadout);
    }

    public void StartFirstRaid()
    {
        if (IsOff) return;
        Check(Script.FirstMissionStartRaid);
        _waiting = Run(EquipEmptyHanded());
    }

    public void ShowTutorialOnUpgrade(string id) => Card(id)?.ShowTutorialFinger();
    public void HideTutorialOnUpgrade(string id) => Card(id)?.HideTutorialFinger();

    public void TryStartTutorialCollectFirstRewardBP() => Check(Script.CollectFirstRewardBP);
    public void SetCurrentPlayData(PlayData data) => SocialManager.Instance?.Choice.SelectRaid(data.RaidId);

    protected override void OnCreated()
    {
        base.OnCreated();
        UIScreen.OnOpen.Subscribe(this, OnScreenOpened);
        UIScreen.OnClose.Subscribe(this, OnScreenClosed);
        GameManager.OnStateChange.Subscribe(this, _ => EndSteps());
        SocialManager.Notices.OnRaidSelected.Subscribe(this, FollowLeader);
        SocialManager.Notices.OnSquadChanged.Subscribe(this, FollowLeader);
        SocialManager.Notices.OnNewLeader.Subscribe(this, _ => FollowLeader());
        MissionManager.OnCall.Subscribe(this, calls => this.Raise(calls));
        SubscribeToRaids();
    }

    /// <summary>Starts the chapter's lesson again when the player begins or stops following his leader to new maps. A player who has left his leader is asked
    /// for the keycard again.</summary>
    private void FollowLeader()
    {
        if (!IsOff && IsInHeadquarters && IsTakenAlong != _isAskedToFollow) CheckHQFTUE();
    }

    /// <summary>Cancels everything that waits to begin. What should begin at home must not begin in a raid, nor the other way round.</summary>
    private void EndSteps()
    {
        Stop(_waiting);
        CancelInvoke(Remind);
        foreach (var step in _steps.Values) step.Node.Destroy();
        _steps.Clear();
        HUDManager.Instance?.StopPointing();
        HideFinger();
    }

    /// <summary>Goes on with the story if it has waited for this screen to close.</summary>
    private void OnScreenClosed(UIScreen screen)
    {
        // Unlocks the shop's items even if the lesson isn't over, since it may not come again.
        if (screen is ShopUI) LockItems(false);
        if (IsOff || !IsInHeadquarters) return;
        switch (screen)
        {
            case ChooseNameScreen when Chapter == Arrival:
            case PlayerCustomizationScreen when Chapter == Arrival && SocialManager.Instance!.HasChosenName:
                this.Raise(Script.OnNameChosen);
                break;
            case RaidSelectionScreen: PointAtNextMap(null); break;
            case PlayerStashScreen when Chapter == Loadout:
            case SkillTreeScreen when Chapter == Skills:
            case ShopUI when Chapter == Shopping: LeaveLesson(); break;
            case BattlePassScreen when Chapter == Over: EndLessonOfPass(); break;
        }
        CancelInvoke(Remind);
        Invoke(Remind, RemindsAfter);
    }

    private void LeaveLesson()
    {
        if (++_tries < MostTries) return;
        var chapter = Chapter;
        if (Task == null && chapter == Shopping)
        {
            var mission = GameAssets.All.Find<MissionScriptable>(Script.ShopDialogueLeave.Mission.Id)!;
            MissionManager.Instance!.Missions.StartTemplateMission(mission);
        }

        // Completes one mission after the other. Each one starts the next, and the last one starts another chapter.
        for (var task = Task; task != null && Chapter == chapter; task = Task)
        {
            task.CompleteMission();
            if (task == Task) break;
        }
    }

    /// <summary>Starts the chapter's task again if no button is pointed out. Otherwise, the player wouldn't know what to do next.</summary>
    private void Remind()
    {
        if (IsOff || !IsInHeadquarters || IsPointing) return;

        // Waits while the player is shown a building or a button that has just opened.
        if (Screens.AnimationIconOngoing) Invoke(Remind, LooksAgainAfter);
        if (!IsCalm) return;
        if (Task == null || Chapter is Loadout or FirstRaid or Skills or Shopping) CheckHQFTUE();
    }

    private static bool IsPointing => HUDManager.Instance is { } hud
        && hud.Node.AllInChildren<ButtonSetPriority>(inactive: true).Any(static button => button.HasPriority);

    private IEnumerator<Wait> AskWhenCalm(TriggerMission step)
    {
        yield return Wait.Until(static () => IsCalm);
        if (!IsOff) Check(step);
    }

    private void Check(TriggerAction step)
    {
        if (!_steps.TryGetValue(step, out var trigger))
        {
            trigger = _steps[step] = new() { Action = step };
            Node.Add(new Node("Step") { trigger });
        }
        trigger.CheckIfCanAction();
    }

    private static void Say(in Dialogue line, bool first = false) => DialogueManager.Instance?.DisplayDialogue(line, skipPrevious: first);

    private static SkillTreeUpgradeUI? Card(string id) => Screens.GetScreen<SkillTreeScreen>()?.GetUILinear(UpgradeTree.TypeSkillTree.Player)?
        .Cards.FirstOrDefault(card => card.CurrentUpgrade.IdUpgrade == id);
}
