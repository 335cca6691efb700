namespace Draskel.Generation;

public sealed partial class PlayData
{
    /// The map on which players wait until the raid's own one is chosen.
    private static readonly AssetGuid Transit = AssetGuid.Of("transit");

    /// Writes into `config` how a session of this mode is played by `people` players. Bots take the other places, unless `isAlone`.
    public RuntimeConfig Describe(RuntimeConfig config, int people, bool isAlone, AssetDatabase assets)
    {
        (config.Map, config.MapToLoad, config.IsLobby) = (Transit, Transit, false);
        (config.PlayerCount, config.MaxBots, config.SoloMode) = (people, GetMaxPlayers() - people, isAlone);
        (config.Mode, config.MinDraskelDistance) = (Id, extractDistanceThreshold);
        (config.TeamSize, config.Difficulty) = (teamSize, difficulty);
        (config.GameModeCode, config.ScoreModeCode) = (gameMode, scoreMode);
        config.KillStreakConfigs = [.. RuntimeScoreStreakActions(isNextWorldLocked: true)];
        config.KillStreaksWithoutKeyCard = [.. RuntimeScoreStreakActions(isNextWorldLocked: false)];
        config.ScoreGoal = config.KillStreakConfigs is [.., var last] ? last.Score : GetLimitScore();
        config.Arrivals = ArrivalsIn(assets);
        return config;
    }
}
