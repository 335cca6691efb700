namespace Draskel.Client;

/// Starts and ends sessions: the headquarters, and raids whose players all sit at this machine.
public sealed class MultiplayerManager : Manager<MultiplayerManager>
{
    const string VersionPreference = "selectedAppVersion";

    static readonly Dictionary<string, int> CommandCounter = [];

    /// A raid has begun. Not to be mixed up with the callback of the same name, which the headquarters get too.
    public static new Notice OnGameStarted { get; } = new();
    public static Notice OnLobbyStarted { get; } = new();
    public static Notice OnConnectedToRoomEvent { get; } = new();
    public static Notice OnDisconnectedEvent { get; } = new();

    /// Of the relay.
    public static string Region { get; set; } = "";

    /// What every session starts with. What isn't written for each one stays.
    public RuntimeConfig Config { get; } = new()
    {
        GameplaySettings = AssetGuid.Of("gameplay"), SecondsBeforeAutoGeneration = 15, SecondsBeforeAutoStart = 30, MinEnemySpawnDistance = 256,
    };

    /// Where a raid's players wait until its own map is chosen.
    public AssetRefMapAsset Map { get; init; } = AssetGuid.Of("transit");
    public AssetRefMapAsset LobbyMap { get; init; } = AssetGuid.Of("lobby");

    /// Only those of one version meet: 0 is the private one, 1 the usual one, then come others.
    public int selectedAppVersion { get => Prefs.Get(VersionPreference, 1); set => Prefs.Set(VersionPreference, value); }
    public string[] CustomVersions { get; init; } = [];
    public string PrivateVersion { get; init; } = "Private";

    public string AppVersion => selectedAppVersion switch
    {
        0 => PrivateVersion,
        1 => Device.Version,
        var version => CustomVersions.ElementAtOrDefault(version - 2) ?? $" Custom {version - 2:00}",
    };

    /// To the session that runs.
    public static void Send(Command command)
    {
        if (!Q.IsRunning) return;
        Q.Game.Send(command);
        IncrementCommandCounter(command);
    }

    public static void IncrementCommandCounter(Command command)
    {
        var name = command.GetType().Name;
        CommandCounter[name] = CommandCounter.GetValueOrDefault(name) + 1;
    }

    public static void PrintCommandCounter()
    {
        foreach (var (name, count) in CommandCounter) Log.Info($"{name} : {count}");
    }

    public void ConnectToSessionGame(string id, int players)
    {
        var mode = GameManager.Instance!.PlayData;
        Config.Seed = Engine.ClientRandom.Next(0, int.MaxValue);
        (Config.Map, Config.MapToLoad, Config.IsLobby) = (Map.Id, Map, false);
        (Config.PlayerCount, Config.MaxBots) = (players, mode.GetMaxPlayers() - players);
        Config.MinDraskelDistance = mode.extractDistanceThreshold;
        (Config.TeamSize, Config.Difficulty) = (mode.teamSize, mode.difficulty);
        (Config.GameModeCode, Config.ScoreModeCode, Config.ScoreGoal) = (mode.gameMode, mode.scoreMode, mode.GetLimitScore());
        Config.KillStreakConfigs = [.. mode.RuntimeScoreStreakActions(GameManager.Instance.IsNextWorldLocked())];
        Config.SoloMode = GameManager.Instance.PlayDataInfo.soloPlay;

        PlayerDataManager.Instance!.UpdateLoadoutInfo();
        PlayerDataManager.Instance.UpdateCosmeticInfo();
        StartLocal("SOLO");
        OnGameStarted.Raise();
        OnConnectedToRoomEvent.Raise();
    }

    public void StartLobby()
    {
        // The last raid's bots would come along.
        (Config.Map, Config.MapToLoad, Config.IsLobby, Config.MaxBots) = (LobbyMap.Id, LobbyMap, true, 0);
        (Config.Seed, Config.PlayerCount, Config.TeamSize, Config.Difficulty) = (Engine.ClientRandom.Next(0, int.MaxValue), -1, 1, Difficulty.VERY_EASY);
        StartLocal("LOBBY");
        OnLobbyStarted.Raise();
    }

    public void Disconnect()
    {
        LogTolvanhex.Game.Log($"Cleaned up {Tweens.KillAll()} tweens");
        OnDisconnectedEvent.Raise();
        SessionRunner.ShutdownAll();
    }

    public void DisconnectAndReturnToLobby()
    {
        var player = PlayerDataManager.Instance!;
        player.UpdateLoadoutInfo();
        Disconnect();
        player.Unpack();
        player.Prepare();
        StartLobby();
        PlayerControlsManager.Instance?.ResetControls();
    }

    public void OnDisconnectClick() => DisconnectAndReturnToLobby();

    void StartLocal(string name) => SessionRunner.StartLocal(new SessionArguments
    {
        Game = new DraskelGame(), Config = Config, Assets = GameAssets.All, Callbacks = Sessions.Callbacks, RunnerName = name, ClientId = name,
    });
}
