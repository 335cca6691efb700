namespace Draskel.Client;

/// Starts and ends sessions. So far only those whose players all sit at this machine.
public sealed class MultiplayerManager : Manager<MultiplayerManager>
{
    public static new Notice OnGameStarted { get; } = new();
    public static Notice OnConnectedToRoomEvent { get; } = new();
    public static Notice OnDisconnectedEvent { get; } = new();

    /// What every session starts with. What isn't written for each raid stays.
    public RuntimeConfig Config { get; } = new()
    {
        GameplaySettings = AssetGuid.Of("gameplay"), SecondsBeforeAutoGeneration = 15, SecondsBeforeAutoStart = 30, MinEnemySpawnDistance = 256,
    };

    /// Where a raid's players wait until its own map is chosen.
    public AssetRefMapAsset Map { get; init; } = AssetGuid.Of("transit");

    public void ConnectToSessionGame(string id, int players)
    {
        var mode = GameManager.Instance!.PlayData;
        Config.Seed = Random.Shared.Next();
        (Config.Map, Config.MapToLoad, Config.IsLobby) = (Map.Id, Map, false);
        (Config.PlayerCount, Config.MaxBots) = (players, mode.GetMaxPlayers() - players);
        Config.MinDraskelDistance = mode.extractDistanceThreshold;
        (Config.TeamSize, Config.Difficulty) = (mode.teamSize, mode.difficulty);
        (Config.GameModeCode, Config.ScoreModeCode, Config.ScoreGoal) = (mode.gameMode, mode.scoreMode, mode.GetLimitScore());
        Config.KillStreakConfigs = [.. mode.RuntimeScoreStreakActions(isNextWorldLocked: true)];
        Config.SoloMode = false;

        SessionRunner.StartLocal(new SessionArguments
        {
            Game = new DraskelGame(), Config = Config, Assets = GameAssets.All, Callbacks = Sessions.Callbacks, RunnerName = "SOLO", ClientId = id,
        });
        OnGameStarted.Raise();
        OnConnectedToRoomEvent.Raise();
    }

    public void Disconnect()
    {
        var count = Tweens.KillAll();
        Log.Info($"Cleaned up {count} tweens");
        OnDisconnectedEvent.Raise();
        SessionRunner.ShutdownAll();
    }
}
