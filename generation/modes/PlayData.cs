namespace Draskel.Generation;

/// <summary>A kind of raid that players can choose: where it is played, what is in it and what it is worth.</summary>
[AssetFolder("modes"), ByName]
public sealed partial class PlayData : Asset, IChecked
{
    /// <summary>Seconds. Designers write a longer time than this between two arrivals if nothing should come at all.</summary>
    internal const int Never = 10000;

    /// <summary>The id of the very first raid, which is a lesson.</summary>
    public const string Intro = "Intro";

    /// <summary>Names the mode in saves and in the lists of items.</summary>
    public required string RaidId { get; init; }

    /// <summary>An easier version of this raid, for a player's first visit.</summary>
    public AssetRefPlayData FTUEVersion { get; init; }

    public AssetRefMapAsset[] MapPool { get; init; } = [];

    /// <summary>How many seconds the raid lasts at most.</summary>
    [Allowed(60, 7200)] public int TimerRaid { get; init; }

    /// <summary>How much gold the squad's leader pays when the raid begins. The others pay nothing.</summary>
    [Allowed(0, 1000000)] public int Cost { get; init; }
    public int TeamSize { get; init; } = 2;
    [Allowed(1, 9)] public int TotalTeams { get; init; } = 4;
    public Difficulty Difficulty { get; init; }

    /// <summary>The raid's name for players.</summary>
    public string Title { get; init; } = "";
    public GameMode GameMode { get; init; } = GameMode.Raid;

    /// <summary>Whether players keep what they have with them only if they get out. In other modes nothing is lost or won.</summary>
    public bool IsForLoot => GameMode is GameMode.Raid or GameMode.FTUE;
    public ScoreMode ScoreMode { get; init; }
    public ScoreStreakConfigStruct[] ScoreStreakActions { get; init; } = [];

    /// <summary>Replaces the last reward of <c>ScoreStreakActions</c> once the next map is open. All zero: the last reward stays.</summary>
    public ScoreStreakConfigStruct AlternativeKeycardScoreStreak { get; init; }

    /// <summary>After how many raids of this mode the next map opens without a keycard. 0: only a keycard opens it.</summary>
    [Allowed(0, 10000)] public int RaidsForKeyCard { get; init; }

    /// <summary>The rating from which the game suggests this mode, and what a lost or won raid adds to the rating. The server refuses changes below -100 or
    /// above 20 (<c>Player.AddScore</c>).</summary>
    [Allowed(0, 100000)] public int MinimumElo { get; init; }
    [Allowed(-100, 0)] public int LoseScore { get; init; }
    [Allowed(0, 20)] public int WinScore { get; init; }

    public WeightedValue<AssetRefGameModifier>[] GameModifiers { get; init; } = [];
    public WeightedValue<AssetRefEnemyTable>[] EnemyTables { get; init; } = [];
    public WeightedValue<AssetRefLootTable>[] LootTables { get; init; } = [];

    public bool SpawnInteractablesDynamically { get; init; } = true;
    public WeightedValue<AssetRefEntityPrototype>[] InteractablePool { get; init; } = [];

    /// <summary>The chance, from 0 to 1, that one of the map's places for devices is used. <c>GoldPotsFrequency</c>: how the used places are shared out. At
    /// 0.5, half of them get gold pots, and the other half devices. At 0.8, a fifth gets gold pots, a fifth gets devices, and the rest stays empty.</summary>
    [Allowed(0, 1)] public Fixed InteractablesFrequency { get; init; } = Fixed.Ratio(85, 100);
    [Allowed(0, 1)] public Fixed GoldPotsFrequency { get; init; } = Fixed.Half;

    [Allowed(0, 1000)] public int NumberOfContainers { get; init; }

    /// <summary>Which part of the containers is for one player only.</summary>
    [Allowed(0, 1)] public Fixed SoloContainerRate { get; init; }

    /// <summary>How many items each container for several players has. The second number is exclusive.</summary>
    [Allowed(0, 100, IsRange = true)] public IntPair ItemCountRange { get; init; }

    /// <summary>The sum that the guards of all loot may cost. 0: the file has no such number, and there are no guards.</summary>
    [Allowed(20, 5000)] public int EnemyBudget { get; init; }

    /// <summary>Seconds between supply drops, and between attacks. Above <c>Never</c>: none.</summary>
    [Allowed(0, 100000, IsRange = true)] public IntPair ConstantWaitDropTimeInSeconds { get; init; }
    [Allowed(0, 100000, IsRange = true)] public IntPair ConstantSurpriseAttackWaitTimeInSeconds { get; init; }

    /// <summary>The chance in percent that calling the helicopter brings enemies.</summary>
    [Allowed(0, 100, IsPercent = true)] public int DraskelSurpriseAttackRate { get; init; }

    /// <summary>How many groups of enemies come when a player opens a safe or calls the helicopter. They come one after the other.</summary>
    [Allowed(0, 100)] public int SurpriseAttackGroups { get; init; } = 2;
    [Allowed(0, 1000)] public int ExtractDistanceThreshold { get; init; }
    public SpawningSequenceInfo[] SpawningSequenceInfos { get; init; } = [];

    /// <summary>How much experience the player gets here for some achievements, if it isn't the same as in other modes.</summary>
    public XPData[] XPData { get; init; } = [];

    /// <summary>Whether the mode asks for no guards, no waves of enemies and no surprise attacks. Enemies that the map itself has don't count.</summary>
    public bool HasNoNewEnemies =>
        EnemyBudget == 0
        && SpawningSequenceInfos.Length == 0
        && DraskelSurpriseAttackRate == 0
        && ConstantSurpriseAttackWaitTimeInSeconds.X > Never;

    public TimeSpan Duration => TimeSpan.FromSeconds(TimerRaid);

    public int GetMaxPlayers() => TeamSize * TotalTeams;

    /// <summary>Whether the raid that has just ended opens the next map. <c>searches</c>: how many raids were played here while that map was locked, this one included.</summary>
    public bool OpensNext(bool hasKeyCard, int searches) => hasKeyCard || RaidsForKeyCard > 0 && searches >= RaidsForKeyCard;

    /// <summary>The score at which a team gets the last reward.</summary>
    public int GetLimitScore() => ScoreStreakActions.Length > 0 ? ScoreStreakActions[^1].Score : 100;

    /// <summary>The experience for this achievement. Null: it is the same as in other modes.</summary>
    public XPData? GetDataXP(XPType type) => Array.Find(XPData, data => data.Type == type);

    /// <summary>The rewards that teams get for their score.</summary>
    public ScoreStreakConfigStruct[] RuntimeScoreStreakActions(bool isNextWorldLocked) =>
        isNextWorldLocked || AlternativeKeycardScoreStreak is { Score: 0, Action.IsNone: true } || ScoreStreakActions.Length == 0
            ? ScoreStreakActions
            : [.. ScoreStreakActions[..^1], AlternativeKeycardScoreStreak];

    public void Check(CheckReport report)
    {
        if (report.Assets.All.OfType<PlayData>().FirstOrDefault(other => other != this && other.RaidId == RaidId) is { } twin)
            report.Problem(nameof(RaidId), $"is \"{RaidId}\", as in {twin.Name}: players who choose one would get the other. Change one of them.");
        if (Title == "") report.Problem(nameof(Title), "is missing: players couldn't tell this raid from others.");
        else if (report.Assets.All.OfType<PlayData>().FirstOrDefault(IsNamesake) is { } namesake)
            report.Problem(nameof(Title), $"is \"{Title}\", as in {namesake.Name}: players couldn't tell them apart. Change one of them.");
        if (MapPool.Length == 0) report.Problem(nameof(MapPool), "is empty. Name at least one map.");
        foreach (var map in MapPool.Select(map => report.Assets.Find<MapDefinition>(map.Id)))
        {
            if (map?.Spawns.Length < TotalTeams)
                report.Problem(nameof(MapPool),
                    $"names \"{map.Name}\", which has {map.Spawns.Length} spawns for {TotalTeams} teams. "
                    + $"Add {TotalTeams - map.Spawns.Length} there, or lower totalTeams.");
        }

        foreach (var wave in SpawningSequenceInfos.Where(wave => TimerRaid > 0 && wave.PresenceTimeMin >= TimerRaid))
            report.Problem(nameof(SpawningSequenceInfos),
                $"has enemies who come after {wave.PresenceTimeMin} seconds, and the raid ends after {TimerRaid}. Let them come sooner.");
        if (GameMode == GameMode.Raid && NumberOfContainers > 0
            && MapPool.Select(map => report.Assets.Find<MapDefinition>(map.Id)).FirstOrDefault(map => map?.Loot.Length == 0) is { } bare)
            report.Problem(nameof(MapPool),
                $"names \"{bare.Name}\", which has no loot: there would be no boxes. Write numberOfContainers 0 here, or add loot there.");
        report.CheckTable(nameof(LootTables), LootTables);
        report.CheckTable(nameof(EnemyTables), EnemyTables);
        if (SpawnInteractablesDynamically && InteractablePool.Length == 0 && GameMode != GameMode.FTUE)
            report.Problem(nameof(InteractablePool),
                "is empty: there would be neither devices nor pots of gold. Name some, or write SpawnInteractablesDynamically false.");
        if (GameModifiers.Length == 0)
            report.Problem(nameof(GameModifiers), "is empty. Where none is wanted, name one of the kind that does nothing.");
        if (ScoreStreakActions.Zip(ScoreStreakActions.Skip(1)).Any(two => two.First.Score >= two.Second.Score))
            report.Problem(nameof(ScoreStreakActions), "has to go from the lowest score to the highest.");
        if (TeamSize is < 1 or > 2) report.Problem(nameof(TeamSize), "has to be 1 or 2: a team has two seats.");
        else if (GetMaxPlayers() > 9) report.Problem(nameof(TotalTeams), $"makes {GetMaxPlayers()} players, and a room holds 9.");
        if (GoldPotsFrequency < Fixed.Half) report.Problem(nameof(GoldPotsFrequency), "is below 0.5: pots would stand inside of devices.");
        CheckWait(report, nameof(ConstantWaitDropTimeInSeconds), ConstantWaitDropTimeInSeconds);
        CheckWait(report, nameof(ConstantSurpriseAttackWaitTimeInSeconds), ConstantSurpriseAttackWaitTimeInSeconds);
        if (ScoreMode == ScoreMode.None) return;

        var exit = Array.FindIndex(ScoreStreakActions,
            streak => report.Assets.Find<ScoreStreakConfig>(streak.Action.Id) is ScoreStreakConfigExtract);
        if (exit < 0) report.Problem(nameof(ScoreStreakActions), "has none that opens the way out, and it is hidden. Add one.");
        else if (!AlternativeKeycardScoreStreak.Action.IsNone && exit == ScoreStreakActions.Length - 1)
            report.Problem(nameof(AlternativeKeycardScoreStreak), "would take the place of the one that opens the way out.");
    }

    /// <summary>Whether another mode has the same title by mistake. A raid and its tutorial variant share theirs.</summary>
    private bool IsNamesake(PlayData other) =>
        other != this && other.Title == Title && other.FTUEVersion.Id != Id && FTUEVersion.Id != other.Id;

    private void CheckWait(CheckReport report, string field, IntPair seconds)
    {
        if (GameMode == GameMode.Raid && seconds.X <= 0)
            report.Problem(field, "begins with 0: it would come in every frame. Write (10001, 10002) for never.");
    }
}

[AssetReference(typeof(PlayData))] public partial struct AssetRefPlayData;

/// <summary>Two whole numbers, mostly a range.</summary>
public struct IntPair
{
    public int X, Y;
}
