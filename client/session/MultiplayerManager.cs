using Draskel.Online;

namespace Draskel.Client;

/// <summary>Starts and ends sessions: the headquarters, raids at this machine, and raids through a relay.</summary>
public sealed partial class MultiplayerManager : Manager<MultiplayerManager>
{
    public enum SessionMode { Networked = 0, Local = 1 }

    private const string VersionPreference = "selectedAppVersion";

    private static readonly Dictionary<string, int> CommandCounter = [];

    /// <summary>The session of a raid was started. The raid itself begins later, when all players have loaded it. The method <c>OnGameStarted(Game)</c>, which
    /// each manager inherits, is something else: it is also called for the session of the headquarters.</summary>
    public static new Notice OnGameStarted { get; } = new();
    public static Notice OnLobbyStarted { get; } = new();
    public static Notice OnConnectedToRoomEvent { get; } = new();

    /// <summary>Raised while the session's frames can still be read.</summary>
    public static Notice OnDisconnectedEvent { get; } = new();

    /// <summary>The configuration with which each session without a relay starts. Values that a session doesn't set stay as they were in the last
    /// one.</summary>
    public RuntimeConfig Config { get; } = SharedRaid.NewConfig();

    public AssetRefMapAsset LobbyMap { get; init; } = AssetGuid.Of("lobby");
    public AssetRefMapAsset DebugMap { get; init; } = AssetGuid.Of("arena");

    /// <summary>Only players with the same version meet. 0: the private one, 1: the usual one, from 2 on: <c>CustomVersions</c>.</summary>
    public int SelectedAppVersion { get => Prefs.Get(VersionPreference, 1); set => Prefs.Set(VersionPreference, value); }
    public string[] CustomVersions { get; init; } = [];
    public string PrivateVersion { get; init; } = "Private";

    public string AppVersion => SelectedAppVersion switch
    {
        0 => PrivateVersion,
        1 => Device.Version,
        var version => CustomVersions.ElementAtOrDefault(version - 2) ?? $" Custom {version - 2:00}",
    };

    /// <summary>Sends a command to the running session.</summary>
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

    /// <summary>Starts the chosen raid. <c>id</c>: the room's name. <c>players</c>: how many people are expected. Bots take the other places, unless the player
    /// has chosen <c>SoloPlay</c>.</summary>
    public void ConnectToSessionGame(string id, string region, int players, SessionMode overrideMode)
    {
        TempRegion = null;
        PrepareRaid(players);
        if (overrideMode == SessionMode.Networked)
        {
            MainThread.Forget(Connect(id, region), "Connecting to a raid");
            return;
        }
        SessionRunner.StartLocal(Arguments("SOLO"));
        OnGameStarted.Raise();
        OnConnectedToRoomEvent.Raise();
    }

    /// <summary>Starts the chosen raid over a connection that is open already, as trials have them.</summary>
    public void ConnectToSessionGame(ISessionConnection connection, int players)
    {
        PrepareRaid(players);
        Enter(connection, "TRIAL");
    }

    /// <summary>Starts the chosen raid for the player alone, without a relay.</summary>
    public void ConnectToSessionGame(string id, int players) => ConnectToSessionGame(id, Region, players, SessionMode.Local);

    /// <summary>Starts a raid in the private room, together with other players of the same version who start one there, too. It waits for them at most as long
    /// as the configuration says.</summary>
    public void StartPrivateRoom() => ConnectToSessionGame(PrivateRooms.PrivateRoom(AppVersion), Region, -1, SessionMode.Networked);

    /// <summary>Begins to build the headquarters' ground, which takes long. If that fails, the error is reported when the ground is shown.</summary>
    public void PrepareLobby() => _ = Landscape.Prepare(GameAssets.All.Find<MapAsset>(LobbyMap.Id)!.SceneName);

    public void StartLobby() => StartAlone(LobbyMap, isLobby: true, "DEBUG");

    public void StartDebug() => StartAlone(DebugMap, isLobby: false, "LOBBY");

    public void Disconnect()
    {
        RaidEndManager.Instance?.Leave();
        LogTolvanhex.Game.Log($"Cleaned up {Tweens.KillAll()} tweens");
        OnDisconnectedEvent.Raise();
        _roomId = "";

        // The session ends before the connection, so that it can still tell the other players that it leaves.
        SessionRunner.ShutdownAll();
        Client?.Disconnect();
        UIManager.Instance?.HideReconnecting();
    }

    /// <summary>Ends the connection when the raid is over for the player. He stays in the session to put away what he has brought. That may take long, and
    /// neither the other players in the raid nor his squad should wait for him.</summary>
    public void LeaveRaid()
    {
        Client?.Disconnect();
        SocialManager.Instance?.LeaveRaid();
    }

    public void DisconnectAndReturnToLobby()
    {
        Disconnect();
        StartLobby();
        PlayerControlsManager.Instance?.ResetControls();
    }

    public void OnDisconnectClick() => DisconnectAndReturnToLobby();

    private void PrepareRaid(int players)
    {
        RaidEndManager.Instance?.Leave();
        var game = GameManager.Instance!;
        Config.Seed = NewSeed();
        game.PlayData.Describe(Config, players, game.PlayDataInfo.SoloPlay, GameAssets.All);
        PlayerDataManager.Instance!.UpdateCosmeticInfo();
        game.MapLoadingStartTime = Clock.SinceStart;
    }

    private void StartAlone(AssetRefMapAsset map, bool isLobby, string name)
    {
        // Resets what the last raid has set: otherwise, its bots would come along.
        Config.Map = map.Id;
        Config.MapToLoad = map;
        Config.IsLobby = isLobby;
        Config.MaxBots = 0;
        Config.Seed = NewSeed();
        Config.PlayerCount = isLobby ? -1 : 1;
        Config.TeamSize = 1;
        Config.Difficulty = Difficulty.VeryEasy;
        SessionRunner.StartLocal(Arguments(name));
        OnLobbyStarted.Raise();
    }

    private SessionArguments Arguments(string name) => new()
    {
        Definition = new DraskelGame(), Config = Config, Assets = GameAssets.All, Callbacks = Sessions.Callbacks,
        RunnerName = name,
    };

    private static int NewSeed() => Engine.ClientRandom.Next(0, int.MaxValue);
}
