using Draskel.Online;

namespace Draskel.Client;

// Watches the player's connection to the relay. Shows him when it is bad, and decides what happens when it has ended.
public sealed partial class MultiplayerManager
{
    /// <summary>A connection with a higher ping is bad: milliseconds there and back.</summary>
    public const int PingThreshold = 90;

    /// <summary>How many milliseconds the relay may be silent before the player is shown why the world stands still.</summary>
    private const int SilenceToTell = 2500;

    private bool _isSilent, _isLineBad;

    public static Notice OnBadInternetConnection { get; } = new();
    public static Notice OnGoodInternetConnection { get; } = new();

    /// <summary>The player's connection is lost, and the raid that he still sees goes on without him.</summary>
    public bool HasLostConnection => Client is { IsConnected: false } && SessionRunner.Default?.Session is NetworkedSession;

    /// <summary>Whether the player's game has loaded for longer than the other players wait, so that the raid may have begun without him. Mostly his machine
    /// has hung.</summary>
    private bool IsLeftBehind => Config.PlayerCount > 1
        && Clock.SinceStart > GameManager.Instance!.MapLoadingStartTime + Config.SecondsBeforeAutoGeneration;

    protected override void OnFrame()
    {
        RegionList.Service();
        AskForRaids();
        if (Client == null) return;
        Client.Service();
        EndWaitForLeader();
        EndLongWait();
        ShowSilence(IsOnline() && Client.Silence > SilenceToTell && RaidEndManager.Instance is not { IsOver: true });
        JudgeConnection(IsOnline() ? Client.RoundTripTime : -1);
    }

    /// <summary>Notices when the connection becomes bad or good. A ping of exactly the threshold changes nothing.</summary>
    private void JudgeConnection(int ping)
    {
        if (_isLineBad ? ping >= PingThreshold : ping <= PingThreshold) return;
        _isLineBad = !_isLineBad;
        (_isLineBad ? OnBadInternetConnection : OnGoodInternetConnection).Raise();
    }

    private void ShowSilence(bool isSilent)
    {
        if (isSilent == _isSilent) return;
        _isSilent = isSilent;
        if (isSilent) UIManager.Instance?.ShowReconnecting();
        else UIManager.Instance?.HideReconnecting();
    }

    void IRoomListener.OnDisconnected(DisconnectCause cause)
    {
        Log.Info($"Disconnected: {cause}");
        if (RaidEndManager.Instance is not { } raids) return;
        raids.Look();
        switch (cause)
        {
            // Nothing is left to do: the player has ended the connection himself, or the raid is over for him. It isn't over while he is a spectator, since he
            // still needs the connection then.
            case DisconnectCause.ClientRequest:
            case var _ when raids.IsOver: break;

            // The relay says why the raid can't go on.
            case DisconnectCause.CalledOff: raids.CallOff("Its server couldn't carry it any longer."); break;
            case DisconnectCause.BegunWithout: raids.CallOff(Relay.BegunWithout); break;
            case DisconnectCause.LeaderGone: raids.CallOff("Your squad's leader has given it up."); break;
            case DisconnectCause.ServerClosed: raids.CallOff("Its server has ended."); break;

            // The raid goes on without the player, and holds his kit. So he goes home, where he is asked whether he wants to return.
            case var _ when raids.Open != null: WaitAtHome(); break;

            // The player hasn't got into the raid's room. He is still at home, so he is only shown why.
            case DisconnectCause.Timeout or DisconnectCause.ConnectFailed when GameManager.IsAtHome:
                ShowJoinFailure(IsLeftBehind ? Relay.BegunWithout
                    : $"The server that carries raids doesn't answer at {_relayAddress}.\n"
                        + "If others can play, your network blocks it, as many hotels and schools do: try another one, such as your phone's.\n"
                        + "Else ask whoever runs the server.");
                break;
            default: raids.CallOff("Your line to it broke before it had begun."); break;
        }
    }

    /// <summary>Shows that the player can't get into his raid's room. If his game has hung, he has lost his squad, too, and with it the right to that room.</summary>
    private void ShowJoinFailure(string? why)
    {
        if (why == Relay.UnknownMatch && IsLeftBehind) why = Relay.BegunWithout;
        ShowError(why == Relay.BegunWithout ? "You came too late" : "Room Join Failed", why);
    }

    private static void ShowError(string title, string? message) =>
        DialogScreen.Show(DialogScreen.DialogType.Error, title, message ?? "", static () => { }, null);
}
