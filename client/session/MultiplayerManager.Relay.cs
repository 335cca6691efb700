using Draskel.Online;

namespace Draskel.Client;

// Raids whose players sit at several machines.
public sealed partial class MultiplayerManager : IRoomListener
{
    /// A connection is bad from this ping on: milliseconds there and back.
    public const int PING_THRESHOLD = 90;

    /// Milliseconds. From then on the player should know why the world stands still.
    const int LongestSilence = 2500;

    /// The same for every room: it lets the player back into one that he has left.
    readonly Guid key = Guid.NewGuid();

    string roomID = "", relayAddress = "";
    bool isSilent, isLineBad;

    public static Notice OnBadInternetConnection { get; } = new();
    public static Notice OnGoodInternetConnection { get; } = new();

    /// Makes the player's line to a relay.
    public static Func<RoomClient> NewClient { get; set; } = static () => new RoomClient();

    /// Of the last raid through a relay.
    public RoomClient? Client { get; private set; }

    /// Nobody has said who comes to his room, or whether anybody does.
    public bool AwaitsAnybody => RoomRules.IsPrivate(roomID) && !HasReturned;

    public bool IsOnline() => Client is { IsConnected: true };

    /// The raid that he still sees goes on without him.
    public bool HasLostLine => IsReturning || Client is { IsConnected: false } && SessionRunner.Default?.Session is NetworkedSession;

    /// His machine stood still on the way to the others, for longer than they wait.
    bool IsLeftBehind => !IsReturning && OpenRaid.Current == null && Config.PlayerCount > 1
        && Clock.SinceStart > GameManager.Instance!.MapLoadingStartTime + Config.SecondsBeforeAutoGeneration;

    /// He has set out, and hasn't come to the room: the headquarters stand as he left them.
    bool IsStillAtHome => !IsReturning && GameManager.Instance is { currentState: GameManager.State.Lobby };

    /// His raid is over, and needs no line any more. Who only watches does need one.
    static bool ReadsResult => RaidEndManager.Instance is { IsOver: true };

    protected override void OnFrame()
    {
        RegionList.Service();
        farewell?.Service();
        if (Client == null) return;
        Client.Service();
        NoteLine();
        ShowSilence(IsOnline() && Client.Silence > LongestSilence && !ReadsResult);
        JudgeLine(IsOnline() ? Client.RoundTripTime : -1);
    }

    /// At the threshold itself, the line is as it was.
    void JudgeLine(int ping)
    {
        if (isLineBad ? ping >= PING_THRESHOLD : ping <= PING_THRESHOLD) return;
        isLineBad = !isLineBad;
        (isLineBad ? OnBadInternetConnection : OnGoodInternetConnection).Raise();
    }

    protected override void OnDisabled()
    {
        // Whoever closes the game leaves the raid. Whoever has lost his line can still come back.
        if (IsOnline()) ForgetPlace();
        Client?.Disconnect();
    }

    void ShowSilence(bool isSilent)
    {
        if (isSilent == this.isSilent) return;
        this.isSilent = isSilent;
        if (isSilent) UIManager.Instance?.ShowReconnecting();
        else UIManager.Instance?.HideReconnecting();
    }

    /// The server knows where the room's players meet.
    async Task Connect(string room, string region)
    {
        Client?.Disconnect();
        (roomID, Client) = (room, null);
        Way way;
        try
        {
            way = await SocialManager.Instance!.Client.FindRelay(room, region, key);
        }
        catch (Exception error) when (error is BackendError or BackendUnreachable)
        {
            Log.Error($"No relay for room '{room}': {error.Message}");
            SocialManager.Instance?.ForgetMatch();
            ShowNoWay(error.Message);
            return;
        }

        // Meanwhile the player may have gone home, or elsewhere.
        if (!this.Alive() || roomID != room || Client != null) return;
        var suffix = selectedAppVersion switch { 0 => $" {PrivateVersion}", 1 => "", _ => AppVersion };
        var settings = new RelaySettings { Address = way.Relay.Address, Port = way.Relay.Port, FixedRegion = way.Relay.Code, AppVersion = Device.Version + suffix };
        Client = NewClient();
        (Client.Key, Client.Secret, relayAddress) = (key, way.Secret, $"{way.Relay.Address}:{way.Relay.Port}");
        Listen(Client);
        Log.Info($"Connecting to room '{room}' with {settings}");
        Client.Connect(settings, SocialManager.Instance!.Account.Id);
    }

    /// The others first: here, a lost connection may begin another session.
    void Listen(RoomClient client)
    {
        if (SocialManager.Instance is { } social) client.AddListener(social);
        client.AddListener(this);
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
        if (Client!.JoinOrCreate(new(roomID, RoomOptions.Places) { Properties = new Dictionary<string, string> { ["VERSION"] = Device.Version } }))
        {
            Log.Info("Creating/Joining room");
            return;
        }
        Client.Disconnect();
        Log.Error("Failed to send join random operation");
    }

    void IRoomListener.OnJoinedRoom()
    {
        // The player may have left since the relay said so.
        if (Client is not { Room: { } room }) return;
        Log.Info($"Entered room '{room.Name}' as actor '{Client.ActorNumber}'");
        OpenRaid.HeardAt = lookedAt = Clock.SinceStart;

        // The others have come for the raid for which he set out, whatever has been chosen since.
        if (!IsReturning) GameManager.Instance!.PlayDataInfo.SetCurrentPlayData(GameAssets.All.Find<PlayData>(Config.Mode));
        RaidEndManager.Instance?.Enter(GameManager.Instance!.PlayData, Client.ReconnectInformation, IsReturning);
        SeeksCharacter = IsReturning;
        Enter(Client, Client.UserId, room.MaxPlayers);
        if (IsReturning) Run(GoHomeIfLate());
        EndReturn();
    }

    void Enter(ISessionLine line, string user, int slots)
    {
        OnConnectedToRoomEvent.Raise();
        var mode = GameManager.Instance!.PlayData;
        var isUnknown = RoomRules.IsPrivate(Client?.Room?.Name) || IsReturning && RaidEndManager.Instance?.Open?.Mode != mode.id;

        // All of a match or a squad know how many they are. Whoever is matched has looked for company.
        var isAlone = Config.SoloMode && SocialManager.Instance?.IsMatchedIn(roomID) != true;
        var crew = IsReturning ? RaidEndManager.Instance?.Open?.Crew : new Crew(Config.PlayerCount, Config.MaxBots, isAlone);
        SessionRunner.StartNetworked(Arguments(user) with { Slots = slots, Admits = Admit, Spare = isUnknown ? null : new RuntimeConfig() }, line);
        OnGameStarted.Raise();

        bool Admit(SessionConfig config)
        {
            var room = (RuntimeConfig)config;
            if (!isUnknown) RoomRules.Correct(room, mode, crew);
            else if (!TryTakeMode(room)) return false;
            RaidEndManager.Instance?.Learn(Crew.Of(room));
            return SharedRaid.TryDraw(room, GameAssets.All);
        }
    }

    /// Before anything of the raid is made: what the player says of himself depends on it, too.
    static bool TryTakeMode(RuntimeConfig room)
    {
        var game = GameManager.Instance!;
        if (RoomRules.FindMode(room, game) is not { } mode) return false;
        game.PlayDataInfo.SetCurrentPlayData(mode);
        RaidEndManager.Instance?.Learn(mode);
        return true;
    }

    void IRoomListener.OnJoinRoomFailed(string? message)
    {
        Log.Info($"Failed to join room: {message}");
        if (IsReturning)
        {
            GoHomeWithout();
            return;
        }
        Client?.Disconnect();
        ShowNoWay(message);
    }

    void IRoomListener.OnDisconnected(DisconnectCause cause)
    {
        Log.Info($"Disconnected: {cause}");
        RaidEndManager.Instance?.Look();

        // The relay has said what is left of his raid.
        if (cause == DisconnectCause.ClientRequest && IsReturning) GoHomeWithout();
        if (cause == DisconnectCause.ClientRequest || ReadsResult) return;
        if (cause is DisconnectCause.Timeout or DisconnectCause.ConnectFailed && IsStillAtHome)
        {
            ShowNoWay(IsLeftBehind ? RaidEndManager.BegunWithout
                : $"The server that carries raids doesn't answer at {relayAddress}.\nTry again, or ask whoever runs it.");
            return;
        }
        OnDisconnectedEvent.Raise();
        var (hasTried, isOnWayBack) = (IsReturning, (IsReturning || HasReturned) && !Q.IsPlaying);
        EndReturn();
        if (WhyCalledOff(cause) is { } why) RaidEndManager.Instance!.CallOff(why);

        // The last one who could have shown him the raid left it while he was on his way back.
        else if (cause == DisconnectCause.Kicked && isOnWayBack) GoHomeWithout();
        else LoseLine(cause, hasTried);
    }

    /// Nobody has decided anything about him: he is asked what he wants.
    void LoseLine(DisconnectCause cause, bool hasTried)
    {
        if (cause is not (DisconnectCause.Timeout or DisconnectCause.ConnectFailed)) ForgetPlace();
        var told = $"You have been disconnected from the server.\nCause: {cause}";

        // A raid that ends with its server ends for everybody. And who is dropped before it has begun has lost nothing: his character goes at once.
        if (RaidEndManager.Instance is { Open: not null } raid
            && (cause == DisconnectCause.ServerClosed || cause == DisconnectCause.Kicked && !raid.IsAtStake))
        {
            raid.Close(RaidEnd.CalledOff);
            told += $"\n{RaidEndManager.KitIsBack}";
        }

        // If his machine stood still, its clock only knows so with the next frame: for a moment he would read that he has more time.
        Invoke(() => TellOfLostLine(told, hasTried), 0);
    }

    void TellOfLostLine(string told, bool hasTried)
    {
        if (CanReturn) AskToReturn(DialogScreen.DialogType.Error, "Disconnected", told + "\n", hasTried);
        else
        {
            DialogScreen.Show(DialogScreen.DialogType.Error, "Disconnected", told,
                static () => InitializationManager.Instance?.ReloadGame(), DisconnectAndReturnToLobby, "Try Again");
        }
    }

    /// Into the room for which he set out. Whose game hangs also loses his squad, and with it the right to that room.
    void ShowNoWay(string? why)
    {
        if (why == Relay.UnknownMatch && IsLeftBehind) why = RaidEndManager.BegunWithout;
        ShowError(why == RaidEndManager.BegunWithout ? "You came too late" : "Room Join Failed", why);
    }

    /// None: his raid isn't over by that, or may have cost him something.
    static string? WhyCalledOff(DisconnectCause cause) => cause switch
    {
        DisconnectCause.CalledOff => "Nobody could say any more what had happened in it.",
        DisconnectCause.BegunWithout => RaidEndManager.BegunWithout,
        DisconnectCause.LeaderGone => "Your squad's leader has given it up.",
        _ => null,
    };

    static void ShowError(string title, string? message) =>
        DialogScreen.Show(DialogScreen.DialogType.Error, title, message ?? "", static () => { }, null);
}
