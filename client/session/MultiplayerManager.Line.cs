using Draskel.Online;

namespace Draskel.Client;

// What the player hears of his line while it stands, and when it has ended.
public sealed partial class MultiplayerManager
{
    /// A connection is bad from this ping on: milliseconds there and back.
    public const int PING_THRESHOLD = 90;

    /// Milliseconds. From then on the player should know why the world stands still.
    const int SilenceToTell = 2500;

    bool isSilent, isLineBad;

    public static Notice OnBadInternetConnection { get; } = new();
    public static Notice OnGoodInternetConnection { get; } = new();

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
        farewells.Service(mayAsk: Client is not { IsOnWay: true });
        GoHomeWhenHeard();
        if (Client == null) return;
        Client.Service();
        NoteLine();
        EndLongWait();
        ShowSilence(IsOnline() && Client.Silence > SilenceToTell && !ReadsResult);
        JudgeLine(IsOnline() ? Client.RoundTripTime : -1);
    }

    /// At the threshold itself, the line is as it was.
    void JudgeLine(int ping)
    {
        if (isLineBad ? ping >= PING_THRESHOLD : ping <= PING_THRESHOLD) return;
        isLineBad = !isLineBad;
        (isLineBad ? OnBadInternetConnection : OnGoodInternetConnection).Raise();
    }

    void ShowSilence(bool isSilent)
    {
        if (isSilent == this.isSilent) return;
        this.isSilent = isSilent;
        if (isSilent) UIManager.Instance?.ShowReconnecting();
        else UIManager.Instance?.HideReconnecting();
    }

    void IRoomListener.OnDisconnected(DisconnectCause cause)
    {
        Log.Info($"Disconnected: {cause}");
        RaidEndManager.Instance?.Look();

        // The relay has said what is left of his raid.
        if (cause == DisconnectCause.ClientRequest && IsReturning) GoHomeWithout(isAnswered: true);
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
        else if (cause == DisconnectCause.Kicked && isOnWayBack) GoHomeWithout(isAnswered: false);
        else LoseLine(cause, hasTried);
    }

    /// Nobody has decided anything about him: he is asked what he wants.
    void LoseLine(DisconnectCause cause, bool hasTried)
    {
        var told = $"You have been disconnected from the server.\nCause: {cause}";

        // A raid that ends with its server ends for everybody. And who is dropped before it has begun has lost nothing: his character goes at once.
        if (RaidEndManager.Instance is { Open: not null } raid
            && (cause == DisconnectCause.ServerClosed || cause == DisconnectCause.Kicked && !raid.IsAtStake))
        {
            raid.Close(RaidEnd.CalledOff);
            told += $"\n{RaidEndManager.KitIsBack}";
        }
        if (cause is not (DisconnectCause.Timeout or DisconnectCause.ConnectFailed)) ForgetPlace();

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
    public static string? WhyCalledOff(DisconnectCause cause) => cause switch
    {
        DisconnectCause.CalledOff => "Nobody could say any more what had happened in it.",
        DisconnectCause.BegunWithout => RaidEndManager.BegunWithout,
        DisconnectCause.LeaderGone => "Your squad's leader has given it up.",
        _ => null,
    };

    static void ShowError(string title, string? message) =>
        DialogScreen.Show(DialogScreen.DialogType.Error, title, message ?? "", static () => { }, null);
}
