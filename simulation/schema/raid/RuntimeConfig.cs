namespace Draskel.Simulation;

/// <summary>What a session is started with: the play mode's choices, and how many players are expected.</summary>
public sealed class RuntimeConfig : SessionConfig
{
    /// <summary>How many players and bots one raid can have.</summary>
    public const int MostPlayers = 9;

    /// <summary>A <c>PlayerCount</c> for rooms of friends: nobody knows how many will come.</summary>
    public const int UnknownPlayers = -1;

    private const int MostStreaks = 32;

    public AssetRefGameplaySettings GameplaySettings;
    public bool IsLobby;                  // the headquarters
    public int PlayerCount;               // people, without bots
    public int TeamSize;
    public AssetRefMapAsset MapToLoad;
    public int SecondsBeforeAutoStart;
    public int SecondsBeforeAutoGeneration;
    public int MaxBots;
    public int MinEnemySpawnDistance = 150;
    public Fixed MinDraskelDistance = 15;
    public Difficulty Difficulty;
    public GameMode GameModeCode;
    public int ScoreGoal;
    public ScoreMode ScoreModeCode;
    public List<ScoreStreakConfigStruct> KillStreakConfigs = [];
    public List<ScoreStreakConfigStruct> KillStreaksWithoutKeyCard = [];   // for teams that seek no keycard; empty: the same for all
    public bool SoloMode;                 // without bots
    public AssetGuid Mode;                // the play mode's own asset
    public List<byte[]> Content = [];     // with several players: the raid's content, as commands. Every machine generates it by itself
    public RaidArrivals Arrivals = new();

    public GameMode GameMode => GameModeCode;
    public ScoreMode ScoreMode => ScoreModeCode;

    public override void Serialize(BitStream stream)
    {
        stream.Serialize(ref Seed);
        stream.Serialize(ref Map);
        stream.Serialize(ref SimulationConfig);
        stream.Serialize(ref GameplaySettings);
        stream.Serialize(ref IsLobby);
        stream.Serialize(ref PlayerCount);
        stream.Serialize(ref TeamSize);
        stream.Serialize(ref MapToLoad);
        stream.Serialize(ref SecondsBeforeAutoStart);
        stream.Serialize(ref SecondsBeforeAutoGeneration);
        stream.Serialize(ref MaxBots);
        stream.Serialize(ref MinEnemySpawnDistance);
        stream.Serialize(ref MinDraskelDistance);
        stream.Serialize(ref Difficulty);
        stream.Serialize(ref GameModeCode);
        stream.Serialize(ref ScoreGoal);
        stream.Serialize(ref ScoreModeCode);
        stream.Serialize(ref SoloMode);
        stream.Serialize(ref KillStreakConfigs);
        stream.Serialize(ref KillStreaksWithoutKeyCard);
        stream.Serialize(ref Mode);
        stream.Serialize(ref Content);
        Arrivals.Serialize(stream);
    }

    /// <summary>The config may come from a damaged recording. Without limits, the raid would create any number of bots, and pay any number of streaks.</summary>
    protected override bool IsSound =>
        PlayerCount is >= UnknownPlayers and <= MostPlayers
        && MaxBots is >= -MostPlayers and <= MostPlayers - UnknownPlayers
        && PlayerCount + MaxBots <= MostPlayers
        && Math.Max(KillStreakConfigs.Count, KillStreaksWithoutKeyCard.Count) <= MostStreaks;
}

public enum GameMode { None, Raid, Deathmatch, TeamDeathmatch, CaptureTheFlag, FTUE }

/// <summary>What teams score with.</summary>
public enum ScoreMode { None, Gold, Kill }

public enum Difficulty { VeryEasy, Easy, Normal, Hard, VeryHard, Pvp = 100 }
