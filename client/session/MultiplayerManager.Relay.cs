using Draskel.Online;

namespace Draskel.Client;

// Raids with players at several machines.
public sealed partial class MultiplayerManager : IRoomListener
{
    /// <summary>Lets the player back into a room that he has left. It is the same for all rooms.</summary>
    private readonly Guid _key = Guid.NewGuid();

    private string _roomId = "", _relayAddress = "";

    /// <summary>Makes the player's connection to a relay.</summary>
    public static Func<RoomClient> NewClient { get; set; } = static () => new RoomClient { Rules = SharedRaid.HashOf(GameAssets.All) };

    /// <summary>The connection of the last raid through a relay.</summary>
    public RoomClient? Client { get; private set; }

    /// <summary>Whether the player is in a private room. No server has matched its players, so it isn't known how many will come.</summary>
    public bool IsInPrivateRoom => PrivateRooms.IsPrivate(_roomId);

    public bool IsOnline() => Client is { IsConnected: true };

    protected override void OnCreated()
    {
        base.OnCreated();

        // If the player closes the window before the raid has begun, he leaves it at once, so that the other players don't wait for him. Later in a raid,
        // closing the window only breaks the connection, and he may come back.
        Engine.Engine.Closing.Subscribe(this, () =>
        {
            if (Q.IsRunning && Q.FV.HasYetToBegin) Client?.Disconnect();
        });
        _inquiry.OnGoesOn.Subscribe(this, open => AskToReturn(open.Raid, open.Answer));
    }

    protected override void OnDisabled() => Client?.Disconnect();

    /// <summary>Asks the server for the room's relay, and connects to that.</summary>
    private async Task Connect(string room, string region)
    {
        Client?.Disconnect();
        _roomId = room;
        Client = null;
        RelayAccess access;
        try
        {
            access = await SocialManager.Instance!.Client.FindRelay(room, region, _key, GameManager.Instance!.PlayData.RaidId, Config.SoloMode);
        }
        catch (Exception error) when (error is BackendException or BackendUnreachableException)
        {
            Log.Error($"No relay for room '{room}': {error.Message}");
            SocialManager.Instance?.Matchmaking.EndMatch();
            ShowJoinFailure(error.Message);
            return;
        }

        // While the server was asked, the player may have gone home, or into another room.
        if (!this.Alive() || _roomId != room || Client != null) return;
        var suffix = SelectedAppVersion switch { 0 => $" {PrivateVersion}", 1 => "", _ => AppVersion };
        var settings = new RelaySettings
        {
            Address = access.Relay.Address, Port = access.Relay.Port, FixedRegion = access.Relay.Code, AppVersion = Device.Version + suffix,
        };
        Client = CreateClient();
        Client.Key = _key;
        Client.Secret = access.Secret;
        _relayAddress = $"{access.Relay.Address}:{access.Relay.Port}";
        Log.Info($"Connecting to room '{room}' in region '{access.Relay.Code}'");
        Client.Connect(settings, SocialManager.Instance!.Account.Id);
    }

    private RoomClient CreateClient()
    {
        _inquiry.Service(mayAsk: false);
        var client = NewClient();

        // `SocialManager` is notified first: when the connection is lost, it has to end the old match before this class may begin another session.
        if (SocialManager.Instance is { } social) client.AddListener(social);
        client.AddListener(this);
        return client;
    }

    void IRoomListener.OnConnected()
    {
        CommandCounter.Clear();
        Log.Info("Connected to server");
        if (!Q.IsPlaying) return;
        DisconnectAndReturnToLobby();
        ShowError("Disconnected", "Error joining the game");
    }

    void IRoomListener.OnConnectedToMaster(string region)
    {
        Log.Info($"Connected to master server in region '{region}'");
        var properties = new Dictionary<string, string> { ["VERSION"] = Device.Version };
        if (Client!.JoinOrCreate(new(_roomId, RoomOptions.Places) { Properties = properties }))
        {
            Log.Info("Creating/Joining room");
            return;
        }
        Client.Disconnect();
        Log.Error("Failed to send join random operation");
    }

    void IRoomListener.OnJoinedRoom()
    {
        // The player may have left since the relay sent this.
        if (Client is not { Room: { } room }) return;
        Log.Info($"Entered room '{room.Name}' as actor '{Client.ActorNumber}'");

        // Restores the choice of the raid for which the player has left home: the other players in the room have come for that one, and the choice may have
        // changed since then.
        if (RaidEndManager.Instance is { Open: null })
            GameManager.Instance!.PlayDataInfo.SetCurrentPlayData(GameAssets.All.Find<PlayData>(Config.Mode));
        Enter(Client, Client.UserId);
    }

    private void Enter(ISessionConnection connection, string user)
    {
        OnConnectedToRoomEvent.Raise();
        var arguments = Arguments(user) with { Slots = RoomOptions.Places, Mode = GameManager.Instance!.PlayData.RaidId, MakeConfig = Draw };
        SessionRunner.StartNetworked(arguments, connection);
        OnGameStarted.Raise();
        UIManager.Instance?.HideReconnecting();
    }

    private static RuntimeConfig? Draw(RaidPlan plan, int seed)
    {
        if (SharedRaid.Draw(plan, seed, GameAssets.All) is not { } raid) return null;

        // Set before anything of the raid is made: what the player sends about himself depends on it, too.
        GameManager.Instance!.PlayDataInfo.SetCurrentPlayData(plan.Mode);
        return raid;
    }

    void IRoomListener.OnJoinRoomFailed(string? message)
    {
        Log.Info($"Failed to join room: {message}");
        Client?.Disconnect();
        if (RaidEndManager.Instance is { Open: { } raid })
        {
            StayAway(raid, message ?? "");
            return;
        }

        if (message == Relay.OtherRules) MainThread.Forget(SocialManager.Instance!.Squad.TellOtherRules(), "Telling the squad that the player can't come");
        ShowJoinFailure(message);
    }
}
