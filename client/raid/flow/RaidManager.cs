using Draskel.Engine.Themes;

namespace Draskel.Client;

/// <summary>Follows each raid from its start until it is over for the player. If he plays alone, this class also generates what is in the raid.</summary>
public sealed partial class RaidManager : Manager<RaidManager>
{
    const float SecondsBetweenSaves = 10;

    readonly RaidGenerator generator = new(GameAssets.All, GameAssets.Only<ItemDatabase>(), GameAssets.Only<BalancingSettings>(), NewRandom());
    Coroutine? telling;
    float sinceSave;

    // Whether the raid's content was generated, and whether the raid has begun for the player. Both may happen only once in a session.
    bool hasGenerated, hasBegun;

    static ClientRandom Random { get; } = NewRandom();

    /// <summary>The tables from which the raid's enemies and loot are taken. They were chosen at random for this raid. Null: no session is running.</summary>
    public EnemyTable? enemyTable => Q.TryGetEnemyTable(out var index) ? EnemiesOf(Mode, index) : null;
    public Generation.LootTable? lootTable => Q.TryGetLootTable(out var index) ? LootOf(Mode, index) : null;

    /// <summary>The modifiers that were chosen at random to make this raid different. Empty: it is a usual raid.</summary>
    public static GameModifier[] Modifiers
    {
        get
        {
            if (!Q.TryGetGameModifiers(out var chosen)) return [];
            var all = chosen.Select(static index => Find<GameModifier>(At(Mode.gameModifiers, index).Id));
            return [.. all.Where(static modifier => modifier is not GameModifier_None)];
        }
    }

    static PlayData Mode => GameManager.Instance!.PlayData;

    public static EnemyTable EnemiesOf(PlayData mode, int index) => Find<EnemyTable>(At(mode.enemyTables, index).Id);
    public static Generation.LootTable LootOf(PlayData mode, int index) => Find<Generation.LootTable>(At(mode.lootTables, index).Id);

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
            if (GameManager.Instance!.IsInSameTeamAsLocal(reached.teamID)) RaidAnalytics.GoalCompleted();
        });
        SimulationEvents.SubscribeTrue<EventOnPickablePickedUp>(this, OnPickedUp);
        RaidEndManager.OnOver.Subscribe(this, End);
        LogTolvanhex.Game.Log("[Raid Manager] - Register");
    }

    protected override void OnDisabled() => LogTolvanhex.Game.Log("[Raid Manager] - UnRegister");

    protected override void OnGameStarted(Game game)
    {
        hasGenerated = false;
        hasBegun = false;
        Stop(telling);
    }

    /// <summary>Raises the start event for a player who joins late and has missed it. Otherwise, all that waits for it would wait for ever.</summary>
    protected override void OnResynced(Game game)
    {
        if (!hasBegun && game.Verified.Global.Playing) Run(TellStart());
    }

    /// <summary>Raises the start event when the map is there. Not for a player who has only come to learn how his raid has ended.</summary>
    IEnumerator<Wait> TellStart()
    {
        yield return Wait.Until(static () => !Q.IsPlaying || Scenes.Find<MapManager>() != null);
        if (Q.IsPlaying && !hasBegun && !RaidEndManager.Instance!.IsOver) SimulationEvents.Raise(new EventOnGameStart());
    }

    protected override void OnFrame()
    {
        if (Q.IsPlaying && hasBegun && Mode.gameMode == GameMode.Raid) KeepWhatIsWon();
    }

    /// <summary>Saves experience and the missions' progress from time to time, in case that the program crashes.</summary>
    void KeepWhatIsWon()
    {
        if (!RaidEndManager.Instance!.IsAtStake || (sinceSave += Clock.Delta) < SecondsBetweenSaves) return;
        sinceSave = 0;
        SaveManager.Instance?.TrySave();
    }

    /// <summary>Generates the raid if the player plays alone. In a raid with others, each machine has generated the same raid before it began.</summary>
    void Generate()
    {
        if (hasGenerated || !Q.FV.IsForOne) return;
        hasGenerated = true;
        generator.OnlyEnemy = overrideSpawnType > 0 ? enemies[overrideSpawnType] : null;
        foreach (var command in generator.GenerateRaid(Mode).ToCommands()) Send(command);
    }

    void Begin(Frame verified)
    {
        if (hasBegun || !verified.Global.Playing || verified.RuntimeConfig.IsLobby) return;
        hasBegun = true;
        if (RaidEndManager.Instance is { HasReturned: true }) return;
        ForgetLastRaid(GameManager.Instance!);
        RaidAnalytics.Started();
        telling = Run(TellModifiers(Modifiers));
    }

    static void ForgetLastRaid(GameManager manager)
    {
        manager.numberOfEnnemiesKilled = 0;
        manager.numberOfItemsLooted = 0;
        manager.goal_1_unlocked = false;
        manager.goal_2_unlocked = false;
        manager.draskel_unlocked = false;
    }

    /// <summary>Shows the modifiers one after the other, when the squad has landed.</summary>
    static IEnumerator<Wait> TellModifiers(GameModifier[] modifiers)
    {
        yield return RaidSeconds(PlayerView.SecondsOfLanding);
        foreach (var modifier in modifiers)
        {
            HUDManager.Instance?.AnnouncementDisplayer.ShowBigAnnouncement(modifier.DisplayName, modifier.Description, Icon.Warning);
            yield return Wait.Until(static () => HUDManager.Instance is not { AnnouncementDisplayer.IsCallingOut: true });
        }
    }

    static Wait RaidSeconds(float seconds)
    {
        GlobalAccessor.TryGetTimeSpentInRaid(out var now);
        return Wait.Until(() => GlobalAccessor.TryGetTimeSpentInRaid(out var spent) && spent >= now + seconds);
    }

    void OnPickedUp(EventOnPickablePickedUp taken)
    {
        var item = taken.Pickable.InventoryItem;
        if (!Q.IsMe(taken.Picker) || ItemConfigs.ConfigOf(item) is CoinConfig) return;
        GameManager.Instance!.numberOfItemsLooted++;
        RaidAnalytics.ItemLooted(item);
        if (RaidEndManager.Instance!.IsAtStake && IsKeyCard(item)) RaidAnalytics.KeyCardCollected();
    }

    /// <summary>Settles what the raid was worth, and what it has cost, except for the player's things.</summary>
    void End(RaidResult raid)
    {
        if (raid.End == RaidEnd.CalledOff || !raid.Mode.IsForLoot) return;
        GameManager.Instance!.CountFall(raid.Mode.id, hasFallen: raid.End != RaidEnd.Won);

        // A raid that the player has left himself brings him nothing more. Otherwise, he could gain levels and maps by leaving raids at once, again and again.
        if (raid.End == RaidEnd.Left) return;
        if (raid.End == RaidEnd.Won) Succeed(raid);
        else Fail(raid);
    }

    static void Succeed(RaidResult raid)
    {
        LevelManager.Instance!.AddXpBonus("Extract", XPType.Extract);
        HelpBeginner(raid.Mode);
        PlayerDataManager.Instance!.PlayedFTUE = true;
        GameManager.Instance!.EndSearch(raid.CarriedOut.Any(IsKeyCard), raid.Mode);
        if (raid.Mode.gameMode != GameMode.Raid) return;
        RaidAnalytics.Succeeded(raid);
        Rate(raid, raid.Mode.winScore);
    }

    /// <summary>Brings a new player to level 2 after his first raid from home, whether he has won or lost it: the shop and further skills need that
    /// level.</summary>
    static void HelpBeginner(PlayData mode)
    {
        if (LevelManager.Instance is { CurrentLevel: 0 } levels && mode.id != PlayData.Intro) levels.AddXpBonus_LevelUP_2();
    }

    void Fail(RaidResult raid)
    {
        HelpBeginner(raid.Mode);
        RaidAnalytics.Failed(raid);
        GameManager.Instance!.EndSearch(hasKeyCard: false, raid.Mode);
        if (raid.Fate.BeatenBy == "") return;

        // No rating falls below 0.
        UIManager.Instance?.GetScreen<HUDGameOver>()?.SetRating(Math.Max(raid.Mode.loseScore, -SocialManager.Instance!.Rating.Elo));
        Rate(raid, raid.Mode.loseScore);
    }

    static void Rate(RaidResult raid, int score) =>
        MainThread.Forget(SocialManager.Instance!.Rating.AddOrRemoveELO(score, raid.Name), "Changing the rating");

    static bool IsKeyCard(InventoryItem item) => ItemConfigs.ConfigOf(item) is KeyCardConfig;
    static ClientRandom NewRandom() => new(Engine.ClientRandom.Next(0, int.MaxValue));
    static T Find<T>(AssetGuid id) where T : Asset => GameAssets.All.Find<T>(id)!;

    /// <summary>Clamps the index, since it comes from a frame, which another machine may have sent.</summary>
    static T At<T>(WeightedValue<T>[] list, int index) => list[Math.Clamp(index, 0, list.Length - 1)].Value;
}
