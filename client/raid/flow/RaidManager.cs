using Draskel.Engine.Themes;

namespace Draskel.Client;

/// <summary>Follows each raid from its start until it is over for the player. If he plays alone, this class also generates what is in the raid.</summary>
public sealed partial class RaidManager : Manager<RaidManager>
{
    private const float SecondsBetweenSaves = 10;

    private readonly RaidGenerator _generator = new(GameAssets.All, GameAssets.Only<ItemDatabase>(), GameAssets.Only<BalancingSettings>(), NewRandom());
    private Coroutine? _telling;
    private float _sinceSave;

    // Whether the raid's content was generated, and whether the raid has begun for the player. Both may happen only once in a session.
    private bool _hasGenerated, _hasBegun;

    private static ClientRandom Random { get; } = NewRandom();

    /// <summary>The tables from which the raid's enemies and loot are taken. They were chosen at random for this raid. Null: no session is running.</summary>
    public EnemyTable? EnemyTable => Q.TryGetEnemyTable(out var index) ? EnemiesOf(Mode, index) : null;
    public Generation.LootTable? LootTable => Q.TryGetLootTable(out var index) ? LootOf(Mode, index) : null;

    /// <summary>The modifiers that were chosen at random to make this raid different. Empty: it is a usual raid.</summary>
    public static GameModifier[] Modifiers
    {
        get
        {
            if (!Q.TryGetGameModifiers(out var chosen)) return [];
            var all = chosen.Select(static index => Find<GameModifier>(At(Mode.GameModifiers, index).Id));
            return [.. all.Where(static modifier => modifier is not GameModifierNone)];
        }
    }

    private static PlayData Mode => GameManager.Instance!.PlayData;

    public static EnemyTable EnemiesOf(PlayData mode, int index) => Find<EnemyTable>(At(mode.EnemyTables, index).Id);
    public static Generation.LootTable LootOf(PlayData mode, int index) => Find<Generation.LootTable>(At(mode.LootTables, index).Id);

    public void Send(Command command) => MultiplayerManager.Send(command);

    protected override void OnCreated()
    {
        base.OnCreated();
        UIScreen.OnPause.Subscribe(this, static pause =>
        {
            if (!Q.IsRunning || Q.FP.RuntimeConfig.PlayerCount != 1) return;
            MultiplayerManager.Send(new SetPauseStatusCommand { IsPaused = pause });
        });
        // Only confirmed events are handled here: `Begin` reads the verified frame, and reports can't be taken back.
        SimulationEvents.SubscribeTrue<EventRequestGenerationCommandRequired>(this, _ => Generate());
        SimulationEvents.SubscribeTrue<EventOnGameStart>(this, _ => Begin(Q.FV));
        SimulationEvents.SubscribeTrue<EventOnTeamScoreReached>(this, reached =>
        {
            if (GameManager.Instance!.IsInSameTeamAsLocal(reached.TeamId)) RaidAnalytics.GoalCompleted();
        });
        SimulationEvents.SubscribeTrue<EventOnPickablePickedUp>(this, OnPickedUp);
        RaidEndManager.OnOver.Subscribe(this, End);
        LogTolvanhex.Game.Log("[Raid Manager] - Register");
    }

    protected override void OnDisabled() => LogTolvanhex.Game.Log("[Raid Manager] - UnRegister");

    protected override void OnGameStarted(Game game)
    {
        _hasGenerated = false;
        _hasBegun = false;
        Stop(_telling);
    }

    /// <summary>Raises the start event for a player who joins late and has missed it. Otherwise, all that waits for it would wait for ever.</summary>
    protected override void OnResynced(Game game)
    {
        if (!_hasBegun && game.Verified.Global.Playing) Run(TellStart());
    }

    /// <summary>Raises the start event when the map is there. Not for a player who has only come to learn how his raid has ended.</summary>
    private IEnumerator<Wait> TellStart()
    {
        yield return Wait.Until(static () => !Q.IsPlaying || Scenes.Find<MapManager>() != null);
        if (Q.IsPlaying && !_hasBegun && !RaidEndManager.Instance!.IsOver) SimulationEvents.Raise(new EventOnGameStart());
    }

    protected override void OnFrame()
    {
        if (Q.IsPlaying && _hasBegun && Mode.GameMode == GameMode.Raid) KeepWhatIsWon();
    }

    /// <summary>Saves experience and the missions' progress from time to time, in case that the program crashes.</summary>
    private void KeepWhatIsWon()
    {
        if (!RaidEndManager.Instance!.IsAtStake || (_sinceSave += Clock.Delta) < SecondsBetweenSaves) return;
        _sinceSave = 0;
        SaveManager.Instance?.TrySave();
    }

    /// <summary>Generates the raid if the player plays alone. In a raid with others, each machine has generated the same raid before it began.</summary>
    private void Generate()
    {
        if (_hasGenerated || !Q.FV.IsForOne) return;
        _hasGenerated = true;
        _generator.OnlyEnemy = OverrideSpawnType > 0 ? Enemies[OverrideSpawnType] : null;
        foreach (var command in _generator.GenerateRaid(Mode).ToCommands()) Send(command);
    }

    private void Begin(Frame verified)
    {
        if (_hasBegun || !verified.Global.Playing || verified.RuntimeConfig.IsLobby) return;
        _hasBegun = true;
        if (RaidEndManager.Instance is { HasReturned: true }) return;
        ForgetLastRaid(GameManager.Instance!);
        RaidAnalytics.Started();
        _telling = Run(TellModifiers(Modifiers));
    }

    private static void ForgetLastRaid(GameManager manager)
    {
        manager.NumberOfEnemiesKilled = 0;
        manager.NumberOfItemsLooted = 0;
        manager.Goal1Unlocked = false;
        manager.Goal2Unlocked = false;
        manager.DraskelUnlocked = false;
    }

    /// <summary>Shows the modifiers one after the other, when the squad has landed.</summary>
    private static IEnumerator<Wait> TellModifiers(GameModifier[] modifiers)
    {
        yield return RaidSeconds(PlayerView.SecondsOfLanding);
        foreach (var modifier in modifiers)
        {
            HUDManager.Instance?.AnnouncementDisplayer.ShowBigAnnouncement(modifier.DisplayName, modifier.Description, Icon.Warning);
            yield return Wait.Until(static () => HUDManager.Instance is not { AnnouncementDisplayer.IsCallingOut: true });
        }
    }

    private static Wait RaidSeconds(float seconds)
    {
        GlobalAccessor.TryGetTimeSpentInRaid(out var now);
        return Wait.Until(() => GlobalAccessor.TryGetTimeSpentInRaid(out var spent) && spent >= now + seconds);
    }

    private void OnPickedUp(EventOnPickablePickedUp taken)
    {
        var item = taken.Pickable.InventoryItem;
        if (!Q.IsMe(taken.Picker) || ItemConfigs.ConfigOf(item) is CoinConfig) return;
        GameManager.Instance!.NumberOfItemsLooted++;
        RaidAnalytics.ItemLooted(item);
        if (RaidEndManager.Instance!.IsAtStake && IsKeyCard(item)) RaidAnalytics.KeyCardCollected();
    }

    /// <summary>Settles what the raid was worth, and what it has cost, except for the player's things.</summary>
    private void End(RaidResult raid)
    {
        if (raid.End == RaidEnd.CalledOff || !raid.Mode.IsForLoot) return;
        GameManager.Instance!.CountFall(raid.Mode.RaidId, hasFallen: raid.End != RaidEnd.Won);

        // A raid that the player has left himself brings him nothing more. Otherwise, he could gain levels and maps by leaving raids at once, again and again.
        if (raid.End == RaidEnd.Left) return;
        if (raid.End == RaidEnd.Won) Succeed(raid);
        else Fail(raid);
    }

    private static void Succeed(RaidResult raid)
    {
        LevelManager.Instance!.AddXpBonus("Extract", XPType.Extract);
        HelpBeginner(raid.Mode);
        PlayerDataManager.Instance!.PlayedFTUE = true;
        GameManager.Instance!.EndSearch(raid.CarriedOut.Any(IsKeyCard), raid.Mode);
        if (raid.Mode.GameMode != GameMode.Raid) return;
        RaidAnalytics.Succeeded(raid);
        Rate(raid, raid.Mode.WinScore);
    }

    /// <summary>Brings a new player to level 2 after his first raid from home, whether he has won or lost it: the shop and further skills need that
    /// level.</summary>
    private static void HelpBeginner(PlayData mode)
    {
        if (LevelManager.Instance is { CurrentLevel: 0 } levels && mode.RaidId != PlayData.Intro) levels.AddXpBonusLevelUp2();
    }

    private void Fail(RaidResult raid)
    {
        HelpBeginner(raid.Mode);
        RaidAnalytics.Failed(raid);
        GameManager.Instance!.EndSearch(hasKeyCard: false, raid.Mode);
        if (raid.Fate.BeatenBy == "") return;

        // No rating falls below 0.
        UIManager.Instance?.GetScreen<HUDGameOver>()?.SetRating(Math.Max(raid.Mode.LoseScore, -SocialManager.Instance!.Rating.Elo));
        Rate(raid, raid.Mode.LoseScore);
    }

    private static void Rate(RaidResult raid, int score) =>
        MainThread.Forget(SocialManager.Instance!.Rating.AddOrRemoveELO(score, raid.Name), "Changing the rating");

    private static bool IsKeyCard(InventoryItem item) => ItemConfigs.ConfigOf(item) is KeyCardConfig;
    private static ClientRandom NewRandom() => new(Engine.ClientRandom.Next(0, int.MaxValue));
    private static T Find<T>(AssetGuid id) where T : Asset => GameAssets.All.Find<T>(id)!;

    /// <summary>Clamps the index, since it comes from a frame, which another machine may have sent.</summary>
    private static T At<T>(WeightedValue<T>[] list, int index) => list[Math.Clamp(index, 0, list.Length - 1)].Value;
}
