namespace Draskel.Client;

/// <summary>Knows whether the player is at home or in a raid, and all players' characters there.</summary>
public sealed partial class GameManager : Manager<GameManager>
{
    public enum State { Lobby = 0, Game = 1 }

    private const float SecondsToReady = 2;

    /// <summary>How long it takes until a player who comes home stands on his rug, with the camera in front of him.</summary>
    private const float SecondsToArrive = .8f;

    private readonly List<PlayerView> _playerViews = [];
    private readonly HashSet<EntityHandle> _players = [];
    private bool _comesFromRaid, _hasConfirmed;

    public static Notice<State> OnStateChange { get; } = new();
    public static Notice OnLocalPlayerViewCreatedEvent { get; } = new();
    public static Notice OnScoreReachForExtract { get; } = new();

    /// <summary>The player has entered a raid that had begun already, for the first time or again.</summary>
    public static Notice OnRunningRaidEntered { get; } = new();

    /// <summary><c>IsAtHome</c> and <c>IsInRaid</c> are both false where a screen is shown without a game.</summary>
    public static bool IsAtHome => Instance is { CurrentState: State.Lobby };
    public static bool IsInRaid => Instance is { CurrentState: State.Game };

    public State CurrentState { get; private set; }
    public PlayDataInfo PlayDataInfo { get; init; } = new();

    /// <summary>The chosen raid, or the first one as long as nobody has chosen.</summary>
    public PlayData PlayData => PlayDataInfo.CurrentPlayData ?? PlayDataInfo.AvailablePlayData[0];

    /// <summary>Null until the local player's character is there.</summary>
    public EntityView? LocalView { get; private set; }

    /// <summary>Whether there are no lessons: a new player begins at home, and the whole story counts as finished.</summary>
    public bool AvoidFTUE { get; init; }
    public bool ShouldPlayFTUERaid { get; init; } = true;

    // What the player has reached in the current raid.
    public bool Goal1Unlocked, Goal2Unlocked, DraskelUnlocked;
    public int NumberOfItemsLooted, NumberOfEnemiesKilled;

    public bool IsImmortalPlayer { get; set; }

    /// <summary>When the player last asked for a raid, by <c>Clock.SinceStart</c>.</summary>
    public double MapLoadingStartTime { get; set; }

    /// <summary>Takes the player home from a raid. All that he has carried out is there already.</summary>
    public void ExtractLocalPlayer()
    {
        SaveManager.Instance?.TrySave();
        MultiplayerManager.Instance!.DisconnectAndReturnToLobby();
    }

    public bool IsLocal(EntityHandle entity) => LocalView.OrNone() is { } view && view.Entity == entity;

    public bool IsInSameTeam(EntityHandle a, EntityHandle b) =>
        Q.IsRunning && TryGetTeam(a, out var first) && TryGetTeam(b, out var second) && first == second;
    public bool IsInSameTeamAsLocal(EntityHandle entity) => LocalView.OrNone() is { } view && IsInSameTeam(entity, view.Entity);
    public bool IsInSameTeamAsLocal(int teamId) => Q.IsRunning && Q.FP.TryGet(Q.Me, out PlayerLink link) && link.TeamId == teamId;

    public PlayerView? GetPlayerView(EntityHandle entity)
    {
        foreach (var view in _playerViews)
            if (view.Entity == entity) return view;
        return null;
    }

    /// <summary>Also true for a player's character that is gone: a match removes the dead before their deaths are verified.</summary>
    public bool IsOrWasPlayer(EntityHandle entity) => _players.Contains(entity);

    public List<PlayerView> GetPlayerViewsTeam() => _playerViews.FindAll(view => !IsLocal(view.Entity) && IsInSameTeamAsLocal(view.Entity));
    public string GetName(EntityHandle entity) => Q.IsRunning && Q.FP.TryGet(entity, out PlayerLink link) ? link.Username.ToString() : "";
    public bool IsLocalPlayerInside() => Q.IsRunning && Q.FP.TryGet(Q.Me, out PlayerLink link) && !link.Interior.IsNone;

    /// <summary>Two players who are outdoors are in the same area, too.</summary>
    public bool PlayerInSameArea(EntityHandle a, EntityHandle b) =>
        Q.IsRunning && Q.FP.TryGet(a, out PlayerLink first) && Q.FP.TryGet(b, out PlayerLink second) && first.Interior == second.Interior;

    private void Add(PlayerView view)
    {
        if (!_playerViews.Contains(view)) _playerViews.Add(view);
        _players.Add(view.Entity);
        if (!Q.FP.TryGet(view.Entity, out PlayerLink link) || !Q.Game.IsLocal(link.Player)) return;
        LocalView = view.EntityView;
        OnLocalPlayerViewCreatedEvent.Raise();
    }

    protected override void OnCreated()
    {
        Device.TargetFrameRate = 60;
        base.OnCreated();
        PlayerView.OnPlayerViewCreated.Subscribe(this, Add);
        PlayerView.OnPlayerViewDestroyed.Subscribe(this, view => _playerViews.Remove(view));
        SaveManager.Keep(this, "playDataInfo", PlayDataInfo.ToSave, PlayDataInfo.FromSave);
        Story.OnStoryIndexSet += OnStoryIndexSet.Raise;

        // The game is saved one frame after the story has gone on, so that the save includes what the lesson has brought. If the program ends then, the player
        // needn't repeat the lesson.
        OnStoryIndexSet.Subscribe(this, _ => Invoke(static () => SaveManager.Instance?.TrySave(), 0));

        // Without lessons, the whole story counts as finished.
        SaveManager.Keep(this, "IndexStory", () => StoryIndex,
            saved => Story.Restore(AvoidFTUE ? Story.LastChapter : (int?)saved ?? StoryIndex));
        SaveManager.Keep(this, "lockWorld", WriteWorlds, ReadWorlds, () => _unread.Count);
        MultiplayerManager.OnLobbyStarted.Subscribe(this, () =>
        {
            SetState(State.Lobby);

            // Saves what the last session has changed.
            SaveManager.Instance?.TrySave();
        });
        MultiplayerManager.OnGameStarted.Subscribe(this, () => SetState(State.Game));
        Scenes.ActiveChanged.Subscribe(this, FollowMap);
        SimulationEvents.Subscribe<EventOnGameReadyToStart>(this, _ => Confirm());
        SimulationEvents.Subscribe<EventOnTeamScoreReached>(this, reached =>
        {
            if (!IsInSameTeamAsLocal(reached.TeamId)) return;
            Log.Info("Score Reached Game manager");
            OnScoreReachForExtract.Raise();
        });
        SimulationEvents.SubscribeTrue<EventScoreReach>(this, NoteGoal);
    }

    protected override void OnGameStarted(Game game) => _hasConfirmed = false;
    protected override void OnGameDestroyed(Game game) => _players.Clear();

    protected override void OnFocus(bool gained)
    {
        if (gained) return;
        Log.Info("Application lost focus");
        if (CurrentState != State.Game) return;
        Log.Info("Left mid game");
        Prefs.Set("left_mid_game", 1);
    }

    private void SetState(State state)
    {
        _comesFromRaid = CurrentState == State.Game && state == State.Lobby;
        CurrentState = state;
        if (UIManager.Instance is { } screens) screens.CanTapNotices = state == State.Lobby;
        OnStateChange.Raise(state);
    }

    private void FollowMap()
    {
        if (Scenes.Find<MapManager>() != null) Invoke(SayReady, SecondsToReady);
        else if (Scenes.Find<Lobby>() != null) Run(Arrive());
    }

    private void SayReady()
    {
        if (CurrentState != State.Game || !Q.IsRunning) return;
        MemoryTrimmer.PutOffCollections();
        MultiplayerManager.Send(new ReadyToStartCommand());
        if (!Q.HasBegun) return;

        // The raid's start event, which hides the loading screen, was raised before the player came.
        UIManager.Instance?.HideLoading();
        OnRunningRaidEntered.Raise();
    }

    /// <summary>Confirms the start only once. Other players can make the raid ask again and again, and the relay limits messages.</summary>
    private void Confirm()
    {
        if (_hasConfirmed) return;
        _hasConfirmed = true;
        MultiplayerManager.Send(new ReadyToStartVerificationCommand());
    }

    private IEnumerator<Wait> Arrive()
    {
        if (!LocalView.Alive()) yield return Wait.Until(() => LocalView.Alive());
        if (_comesFromRaid) yield return Wait.Seconds(SecondsToArrive);
        _comesFromRaid = false;
        UIManager.Instance?.HideLoading();
    }

    private void NoteGoal(EventScoreReach reached)
    {
        if (!IsInSameTeamAsLocal(reached.TeamId)) return;
        switch (reached.Type)
        {
            case TypeScoreStreak.Extract:
                DraskelUnlocked = true;
                break;
            case TypeScoreStreak.DropPodKey:
                Goal2Unlocked = true;
                Track("Goal_2_Unlocked");
                break;
            case TypeScoreStreak.DropPod:
                Goal1Unlocked = true;
                Track("Goal_1_Unlocked");
                break;
        }

        static void Track(string name)
        {
            if (GlobalAccessor.TryGetTimeSpentInRaid(out var seconds)) Tracking.TrackEvent(name, new() { ["time_in_raid"] = seconds });
        }
    }

    private static bool TryGetTeam(EntityHandle entity, out int team)
    {
        team = 0;
        if (Q.FP.TryGet(entity, out PlayerLink link)) team = link.TeamId;
        else if (Q.FP.TryGet(entity, out AutomaticTurret turret)) team = turret.TeamId;
        else if (Q.FP.TryGet(entity, out Drone drone)) team = drone.TeamId;
        else if (Q.FP.TryGet(entity, out Dog dog)) team = dog.TeamId;
        else return false;
        return true;
    }
}
