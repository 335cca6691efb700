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
    public bool HasLostLine => Client is { IsConnected: false } && SessionRunner.Default?.Session is NetworkedSession;

    /// His machine stood still on the way to the others, for longer than they wait.
    bool IsLeftBehind => !IsReturning && Config.PlayerCount > 1
        && Clock.SinceStart > GameManager.Instance!.MapLoadingStartTime + Config.SecondsBeforeAutoGeneration;

    /// He has set out, and hasn't come to the room: the headquarters stand as he left them.
    bool IsStillAtHome => !IsReturning && GameManager.Instance is { currentState: GameManager.State.Lobby };

    /// His raid is over, and needs no line any more. Who only watches does need one.
    static bool ReadsResult => RaidEndManager.Instance is { IsOver: true };

    protected override void OnFrame()
    {
        RegionList.Service();
        AskForRaids();
        if (Client == null) return;
        Client.Service();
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
        if (cause == DisconnectCause.ClientRequest || ReadsResult) return;
        if (cause is DisconnectCause.Timeout or DisconnectCause.ConnectFailed && IsStillAtHome)
        {
            ShowNoWay(IsLeftBehind ? Relay.BegunWithout
                : $"The server that carries raids doesn't answer at {relayAddress}.\nTry again, or ask whoever runs it.");
            return;
        }

        var raid = IsReturning ? left?.Raid : RaidEndManager.Instance!.Open;
        if ((WhyCalledOff(cause) ?? (raid == null ? "Your line to it broke before it had begun." : null)) is { } why) RaidEndManager.Instance!.CallOff(why, raid);
        else WaitAtHome();
    }

    /// Into the room for which he set out. Whose game hangs also loses his squad, and with it the right to that room.
    void ShowNoWay(string? why)
    {
        if (why == Relay.UnknownMatch && IsLeftBehind) why = Relay.BegunWithout;
        ShowError(why == Relay.BegunWithout ? "You came too late" : "Room Join Failed", why);
    }

    /// None: his raid isn't over by that, or may have cost him something.
    static string? WhyCalledOff(DisconnectCause cause) => cause switch
    {
        DisconnectCause.CalledOff => "Its server couldn't carry it any longer.",
        DisconnectCause.BegunWithout => Relay.BegunWithout,
        DisconnectCause.LeaderGone => "Your squad's leader has given it up.",
        DisconnectCause.ServerClosed => "Its server has ended.",
        _ => null,
    };

    static void ShowError(string title, string? message) =>
        DialogScreen.Show(DialogScreen.DialogType.Error, title, message ?? "", static () => { }, null);
}
