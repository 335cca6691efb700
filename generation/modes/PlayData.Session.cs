namespace Draskel.Generation;

public sealed partial class PlayData
{
    /// <summary>The map on which players wait until the raid's own one is chosen.</summary>
    private static readonly AssetGuid Transit = AssetGuid.Of("transit");

    /// <summary>Writes the settings of a session of this mode into <c>config</c>. <c>people</c>: how many players take part. Bots take the other places, unless
    /// <c>isAlone</c>.</summary>
    public RuntimeConfig Describe(RuntimeConfig config, int people, bool isAlone, AssetDatabase assets)
    {
        config.Map = Transit;
        config.MapToLoad = Transit;
        config.IsLobby = false;
        config.PlayerCount = people;
        config.MaxBots = GetMaxPlayers() - people;
        config.SoloMode = isAlone;
        config.Mode = Id;
        config.MinDraskelDistance = ExtractDistanceThreshold;
        config.TeamSize = TeamSize;
        config.Difficulty = Difficulty;
        config.GameModeCode = GameMode;
        config.ScoreModeCode = ScoreMode;
        config.KillStreakConfigs = [.. RuntimeScoreStreakActions(isNextWorldLocked: true)];
        config.KillStreaksWithoutKeyCard = [.. RuntimeScoreStreakActions(isNextWorldLocked: false)];
        config.ScoreGoal = config.KillStreakConfigs is [.., var last] ? last.Score : GetLimitScore();
        config.Arrivals = ArrivalsIn(assets);
        return config;
    }
}
