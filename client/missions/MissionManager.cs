namespace Draskel.Client;

/// <summary>Holds the player's missions, saves them, and notifies the client of their progress.</summary>
public sealed class MissionManager : Manager<MissionManager>
{
    private bool _hasBegun;

    public static Notice<Mission> OnAddCurrentMission { get; } = new();
    public static Notice<Mission> OnRemoveCurrentMission { get; } = new();
    public static Notice<Mission> OnAddCurrentStoryMission { get; } = new();
    public static Notice<Mission> OnRemoveCurrentStoryMission { get; } = new();

    public static Notice<Mission> OnStaticMissionStarted { get; } = new();
    public static Notice<Mission> OnStaticMissionCompleted { get; } = new();
    public static Notice<Mission> OnStaticMissionCollected { get; } = new();
    public static Notice<Mission> OnStaticMissionEnded { get; } = new();
    public static Notice<Mission> OnStaticMissionProgressChanged { get; } = new();
    public static Notice<Mission> OnStaticMissionProgressHalfChanged { get; } = new();

    /// <summary>Raised when a mission wants the client to do something, such as "Tutorial.SetIndexStory FirstRaid". <c>StoryCalls</c> carries out these
    /// calls.</summary>
    public static Notice<string[]> OnCall { get; } = new();

    /// <summary>Raised when a mission has a character say something. The new dialogue replaces all others.</summary>
    public static Notice<Dialogue> OnDialogue { get; } = new();

    /// <summary>Null: before the first frame.</summary>
    public Missions Missions { get; private set; } = null!;

    public IReadOnlyList<Missions.CurrentMissions> ListCurrentMission => Missions.ListCurrentMission;

    /// <summary>Null: the player has no mission of the story now, for example between two of them.</summary>
    public Mission? CurrentStoryMission => Missions.CurrentStoryMission;

    /// <summary>Starts a mission by its name in <c>content/missions</c>.</summary>
    public void StartTemplateMission(string name)
    {
        if (GameAssets.All.Find<MissionScriptable>(name) is { } mission) Missions.StartTemplateMission(mission);
        else Log.Error($"There is no mission \"{name}\"");
    }

    public void CompleteMission(Mission mission) => Missions.CompleteMission(mission);
    public void CompleteAllCurrentMissions() => Missions.CompleteAllCurrentMissions();
    public void CleanAllMissions() => Missions.CleanAllMissions();
    public void ResetAllMissionDebug() => Missions.ResetAllMissionDebug();
    public List<Mission> GetBattlePassMission() => Missions.GetBattlePassMission();

    /// <summary>Pays the mission's rewards and saves at once.</summary>
    public void Collect(Mission mission)
    {
        mission.CollectMission();
        SaveManager.Instance?.TrySave();
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        this.LogLife("Mission Manager");
    }

    protected override void OnStarted()
    {
        var game = GameManager.Instance!;
        var player = new Progress(ResourceManager.Instance!.Wallet, LevelManager.Instance!.Levels, game.Story);
        Missions = new(GameAssets.Rules, player, TimerManager.Instance!.Timers, RewardManager.Instance!.Rewards,
            BattlePassManager.Instance!.Passes, BuildingsManager.Instance!.Buildings)
        {
            IsHome = static () => GameManager.IsAtHome, IsFirstRaid = () => game.PlayData.GameMode == GameMode.FTUE,
            Weapon = static () => ItemConfigs.ConfigOf(PlayerDataManager.Instance!.LoadoutInfo[EquipmentSlotType.Weapon]) as WeaponConfig,
            NameOf = static item => ItemManager.GetItem(item)?.Name ?? "",
        };
        Forward();
        MultiplayerManager.OnDisconnectedEvent.Subscribe(this, Missions.EndRaid);
        SaveManager.Keep(this, "CurrentMission", Missions.ToSave, saved =>
        {
            Missions.FromSave(saved);
            _hasBegun = false;
        }, () => Missions.UnreadCount);
        SaveManager.Keep(this, "CurrentStoryMission", Missions.SaveStory, Missions.RestoreStory);
    }

    protected override void OnFrame()
    {
        if (_hasBegun || TimerManager.Instance is not { IsInit: true }) return;
        _hasBegun = true;
        Missions.StartTimers();
    }

    private void Forward()
    {
        Missions.OnAddCurrentMission += OnAddCurrentMission.Raise;
        Missions.OnRemoveCurrentMission += OnRemoveCurrentMission.Raise;
        Missions.OnAddCurrentStoryMission += OnAddCurrentStoryMission.Raise;
        Missions.OnRemoveCurrentStoryMission += OnRemoveCurrentStoryMission.Raise;
        Missions.OnStarted += OnStaticMissionStarted.Raise;
        Missions.OnCompleted += OnStaticMissionCompleted.Raise;
        Missions.OnCollected += OnStaticMissionCollected.Raise;
        Missions.OnEnded += OnStaticMissionEnded.Raise;
        Missions.OnProgressChanged += OnStaticMissionProgressChanged.Raise;
        Missions.OnProgressHalfChanged += OnStaticMissionProgressHalfChanged.Raise;
        Missions.OnCall += OnCall.Raise;
        Missions.OnDialogue += OnDialogue.Raise;
    }
}
