using Draskel.Online;
using QZAttribution.Attribution;

namespace Draskel.Client;

/// <summary>Logs in the player at this machine, and gives all screens access to his account, friends and squad.</summary>
public sealed partial class SocialManager : Manager<SocialManager>
{
    public enum PlayerStatusCode { Offline = 0, Online = 1, InRaid = 4 }

    public const int MaxFriends = FriendLimits.MostFriends, SquadSize = Pass.SquadSize;

    private const double LongestAbsence = 25, SecondsToNextLogin = 1, SecondsToNextLook = 5;
    private const float SecondsWithoutConnection = 10, SecondsToAskAgain = 1;
    private const string LineLost = "Connection to server lost!";
    private const string NamePreference = "account_name";

    private SocialPlayer _player = null!;
    private double? _leftAt;

    /// <summary>The server has ended the connection, mostly since the player has logged in on another machine: a restart here would end his game there.</summary>
    private bool _isSentAway;

    /// <summary>Makes the connection to the server. The default has no server, and the player is alone.</summary>
    public static Func<IBackendClient> Connect { get; set; } = new FakeBackend(MainThread.Post).Connect;

    /// <summary>Makes the game use this machine's own server after its next restart. Returns a function that switches back to the other server, with a client
    /// that is already logged in there. Null: the game uses this machine's own server already.</summary>
    public static Func<Action<IBackendClient>>? LeaveServer { get; set; }

    /// <summary>Set before the game restarts: the player stays logged in, and his friends and squad don't notice.</summary>
    public static bool IsRestart { get; set; }

    /// <summary>Whether there was a connection since the program started.</summary>
    public static bool HasConnectedOnce { get; set; }

    /// <summary>How many seconds a search waits for other players at most. Then the squad starts alone.</summary>
    public static int MaxTimeToFindMatch { get; set; } = 5;

    /// <summary>The notices for the player at this machine.</summary>
    public static SocialNotices Notices { get; } = new();

    /// <summary>The player whose invitation link was opened, and whether the game was installed by that link.</summary>
    public static string? FriendToAddOnBoot { get; set; }
    public static bool FriendToAddIsFromInstall { get; set; }

    public IBackendClient Client => _player.Client;
    public IBackendSocket Socket => _player.Socket;
    public Account Account => _player.Account;

    /// <summary>False: the player has the name that the server gave him. These names begin with "PLAYER".</summary>
    public bool HasChosenName => !Account.DisplayName.StartsWith("PLAYER", StringComparison.Ordinal);
    public PlayerStatusCode Status => _player.Status;
    public FriendList Friends => _player.Friends;
    public Invitations Invitations => _player.Invitations;
    public Rating Rating => _player.Rating;
    public Squad Squad => _player.Squad;
    public SquadRaidChoice Choice => _player.Choice;
    public Matchmaking Matchmaking => _player.Matchmaking;

    /// <summary>The player is logged in, and his friends, squad and rating are known.</summary>
    public bool IsInitialized { get; private set; }

    public static PlayerStatusCode GetStatusCode(string? status) => int.TryParse(status, out var code) ? (PlayerStatusCode)code : PlayerStatusCode.Offline;

    public static string GetStatusMessage(PlayerStatusCode status) => status switch
    {
        PlayerStatusCode.Offline => "<color=red>Not Ready",
        PlayerStatusCode.Online => "<color=green>Online",
        PlayerStatusCode.InRaid => "<color=orange>In Raid",
        _ => "Unknown",
    };

    public static bool IsValidUsername(string username) => PlayerName.IsAllowed(username);

    public Task<bool> TrySetStatus(PlayerStatusCode status) => _player.TrySetStatus(status);

    public async Task<bool> TrySetUsername(string username)
    {
        // Removes needless spaces, since friends search for the name as they read it.
        username = string.Join(' ', username.Split(' ', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries));
        if (!await _player.TrySetUsername(username)) return false;
        Prefs.Set(NamePreference, username);
        return true;
    }

    public Task<IReadOnlyList<User>> GetUsers(params IReadOnlyList<string> userIds) => _player.GetUsers(userIds);

    protected override void OnCreated()
    {
        base.OnCreated();
        _player = new(Connect(), new PlayersGame(), Notices);
        MultiplayerManager.OnGameStarted.Subscribe(this, () => Tell(PlayerStatusCode.InRaid));
        MultiplayerManager.OnLobbyStarted.Subscribe(this, () =>
        {
            Tell(PlayerStatusCode.Online);
            MainThread.Forget(Matchmaking.ComeHome(), "Telling the squad that the player is at home");
            MainThread.Forget(Invitations.ComeHome(), "Asking what friends have asked meanwhile");
        });

        PlayerDataManager.OnWornChanged.Subscribe(this, () =>
        {
            if (IsInitialized) Squad.ShowLoadout();
        });
        PlayerView.OnMateMet.Subscribe(this, userId => MainThread.Forget(Friends.Meet(userId), "Reading who the mate is"));

        // Once the player is logged in, or is in a raid, a lost connection is retried without end: a missing server must not end his raid.
        GameManager.OnStateChange.Subscribe(this, state => Socket.IsPatient = IsInitialized || state == GameManager.State.Game);
    }

    protected override void OnStarted()
    {
        AttributionEventsListener.Instance?.Node.Get<AttributionService>()?.OnDeepLink.Subscribe(this, link =>
        {
            if (IsInitialized) Invitations.OnDeepLinkReceived(link);
        });
        MainThread.Forget(Initialize(), "Connecting with the server");
    }

    protected override void OnDisabled()
    {
        // Ends a running search for opponents. Otherwise, it would begin a raid after the game's restart.
        Matchmaking.Forget();
        Invitations.Forget();
        if (!IsRestart) MainThread.Forget(Leave(), "Leaving the server");
        IsRestart = false;
    }

    /// <summary>The player is in a raid or on his way there, or his squad counts on him.</summary>
    private bool IsNeeded => Matchmaking.IsReady || Matchmaking.CanStay || IsOnRaid;

    /// <summary>The player is in a raid, or about to begin one.</summary>
    private bool IsOnRaid => Matchmaking.IsInMatchOrFakeMatch || GameManager.IsInRaid;

    /// <summary>Whether others would wait in vain if this game stood still. In a raid without other players it has to stand still while its window is minimised,
    /// or the character would be beaten meanwhile.</summary>
    private bool IsAwaited => GameManager.IsInRaid
        ? MultiplayerManager.Instance is { } raids && raids.IsOnline() && (!Q.HasBegun || HasOthers(Q.FV))
        : IsNeeded || Squad.Members.Count > 1;

    private static bool HasOthers(Frame frame)
    {
        _ = frame.TryGet(Q.Own, out PlayerLink me);
        return frame.HasOthersThan(me.Player);
    }

    protected override void OnFrame() => Device.IsAwaited = IsAwaited;

    /// <summary>Restarts the game when the player comes back to its window after a long time, since he has missed too much. It doesn't restart in a raid, which
    /// he can simply continue, nor during a search for opponents, which would go on without him.</summary>
    protected override void OnFocus(bool gained)
    {
        var away = Clock.SinceStart - _leftAt;
        _leftAt = gained ? null : Clock.SinceStart;
        if (!gained || away is not > LongestAbsence) return;
        if (InitializationManager.Instance is not { } start || IsNeeded || _isSentAway) return;
        Tracking.TrackEvent("Background_Restart", new() { ["time_since_last_focus"] = (float)away });
        start.ReloadGame();
    }

    private async Task Initialize()
    {
        if (IsInitialized) return;
        LogTolvanhex.Init.Log("Initializing SocialManager");
        Socket.Error += OnError;
        Socket.Closed += OnClosed;
        Socket.Connected += OnConnected;
        Socket.Reconnecting += OnReconnecting;
        try
        {
            await LogIn(Client);
            LogTolvanhex.Social.Log("Authenticated with Device ID");
            MainThread.Forget(MultiplayerManager.ChooseRegion(Client), "Choosing a region");
            await _player.Enter();
            await BringName();
        }
        catch (Exception error) when (error is not OperationCanceledException)
        {
            if (error is BackendException or BackendUnreachableException)
                LogTolvanhex.Social.LogError($"Error connecting with the server: {error.Message}");
            else Log.Exception(error);
            ShowLoginFailure(error);
            return;
        }

        // Waits for the next frame: by then, all components that subscribe to `OnConnectedEvent` have started.
        await MainThread.NextFrame();
        if (!this.Alive()) return;
        IsInitialized = Socket.IsPatient = true;
        Notices.OnConnectedEvent.Raise();

        // Problem reports need this line: it shows which account the player has.
        Log.Info($"Connected as {Account.Id}");
    }

    /// <summary>Sends the player's status to his friends when a session begins or ends. Connecting to a relay does this too, but a player who is alone in a
    /// raid has none. Before the login, nothing is sent. An unchanged status is sent again, since another one may still be on its way to the server.</summary>
    private void Tell(PlayerStatusCode status)
    {
        if (IsInitialized) MainThread.Forget(TrySetStatus(status), "Telling friends where the player is");
    }

    /// <summary>Repeats the login while the server has too many new players, whom it lets in one after the other. The pauses are short: after longer ones, a
    /// program that creates many accounts would always get in before the player.</summary>
    private async Task LogIn(IBackendClient client)
    {
        while (true)
        {
            try
            {
                await client.Login(DeviceKey.Read());
                LoadingCover.SayOnSplash(LoadingCover.Loading);
                return;
            }
            catch (BackendException error) when (error.StatusCode == 429)
            {
                LoadingCover.SayOnSplash(error.Message);
            }

            for (var end = Clock.SinceStart + SecondsToNextLogin; Clock.SinceStart < end;) await MainThread.NextFrame();
            if (!this.Alive()) throw new OperationCanceledException();
        }
    }

    /// <summary>On a server that is new to the player, gives him the name that he has chosen before, unless another player has it there.</summary>
    private async Task BringName()
    {
        if (HasChosenName) return;
        var name = Prefs.Get(NamePreference, "");
        if (name == "" || name == Account.DisplayName) return;
        if (!await _player.TrySetUsername(name)) Prefs.Set(NamePreference, "");
    }

    private async Task Leave()
    {
        _player.Game.LastSquad = "";
        await Socket.Close();
        await Client.Logout();
    }

    private void OnReconnecting()
    {
        UIManager.Instance?.ShowReconnecting();
        if (IsInitialized) Invoke(MissConnection, SecondsWithoutConnection);
    }

    /// <summary>Offers a restart. The game goes on trying to reconnect, so the player may also wait. In a raid he needs no server, and isn't asked.</summary>
    private void MissConnection()
    {
        if (IsOnRaid)
        {
            Invoke(MissConnection, SecondsToAskAgain);
            return;
        }
        if (Matchmaking.CanStay) Matchmaking.Forget();
        OfferRestart("", LineLost);
        Tracking.TrackEvent("Disconnect");
    }

    private void StopMissingConnection()
    {
        UIManager.Instance?.HideReconnecting();
        CancelInvoke(MissConnection);
        DialogScreen.TakeBack(LineLost);
    }

    private void OnConnected()
    {
        StopMissingConnection();

        // If the server has lost its accounts, it has given the player a new one. He would be a stranger in his own squad, so the game has to restart.
        if (IsInitialized && Client.Session?.UserId != Account.Id) OnClosed();
        if (HasConnectedOnce) Tracking.TrackEvent("Reconnect");
        HasConnectedOnce = true;
    }

    private void OnClosed() => OnError(new BackendUnreachableException(LineLost));

    private void OnError(Exception error)
    {
        StopMissingConnection();
        _isSentAway |= error is BackendException;

        // Ends a running search for opponents: the player may be at another computer by now, and a raid would begin here without him.
        Matchmaking.Forget();
        OfferRestart("", error.Message);
        Tracking.TrackEvent("Disconnect");
    }

    /// <summary>Waits, and returns whether the player has moved the mouse, or touched the screen, in that time.</summary>
    private static async Task<bool> IsMovedWithin(double seconds)
    {
        var cursor = Fingers.Cursor;
        var hasMoved = false;
        for (var end = Clock.SinceStart + seconds; Clock.SinceStart < end;)
        {
            await MainThread.NextFrame();
            hasMoved |= Fingers.Cursor != cursor;
        }
        return hasMoved;
    }

    /// <summary>Says why the login has failed. If the server is a friend's, which may be off for days, the player is also offered to play without it.</summary>
    private void ShowLoginFailure(Exception error)
    {
        Action? playWithout = LeaveServer is not { } leave ? null : () =>
        {
            Client.Dispose();
            MainThread.Forget(ReturnTo(Connect, leave(), FriendToAddOnBoot), "Looking for the friends' server");

            // The invitation isn't followed for now: this machine's own server doesn't know the player who has sent the link.
            FriendToAddOnBoot = null;
            Restart();
        };
        DialogScreen.Show(
            DialogScreen.DialogType.Error, "Connection Error", Server.Explain(error), Restart, playWithout, "Try Again", "Play without it");
    }

    /// <summary>Brings the player back to his friends' server as soon as it lets him in. It waits while he is in a raid or a squad, has a screen open, or
    /// doesn't touch the mouse. The server also refuses him while he plays there at another computer. <c>inviter</c>: the player whose link has opened the
    /// game.</summary>
    private static async Task ReturnTo(Func<IBackendClient> friends, Action<IBackendClient> enter, string? inviter)
    {
        while (true)
        {
            if (!await IsMovedWithin(SecondsToNextLook) || !IsIdle) continue;
            var server = friends();
            if (await LetsIn(server) && IsIdle)
            {
                Instance!.Client.Dispose();

                // The restarted game uses this client, which is logged in already: a second login could end a game that the player has started elsewhere since
                // then.
                enter(server);
                FriendToAddOnBoot ??= inviter;
                Restart();
                return;
            }
            server.Dispose();
        }
    }

    private static bool IsIdle => Instance is { IsInitialized: true, IsNeeded: false, Squad.Members.Count: < 2 }
        && UIManager.Instance is { IsClear: true, AnimationIconOngoing: false };

    private static async Task<bool> LetsIn(IBackendClient server)
    {
        try
        {
            await server.Login(DeviceKey.Read(), isAutomatic: true);
            return true;
        }
        catch (Exception error) when (error is BackendException or BackendUnreachableException)
        {
            return false;
        }
    }

    private static void Restart() => InitializationManager.Instance?.ReloadGame();

    /// <summary>Shows what is wrong, and offers a restart. A restart would end a raid, so in a raid the player only gets a notification, and is asked at
    /// home.</summary>
    internal static void OfferRestart(string title, string problem)
    {
        if (Instance is { IsOnRaid: true } social)
        {
            UIManager.Notify(null, title == "" ? "Connection lost" : title, problem, null);
            social.Run(social.OfferRestartAtHome(title, problem));
            return;
        }
        DialogScreen.Show(DialogScreen.DialogType.Error, title, problem, Restart, null, "Try Again");
    }

    private IEnumerator<Wait> OfferRestartAtHome(string title, string problem)
    {
        yield return Wait.Until(() => !IsOnRaid && UIManager.Instance is { IsClear: true });
        OfferRestart(title, problem);
    }
}
