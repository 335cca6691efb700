using Draskel.Online;

namespace Draskel.Client;

// Ends the wait for a raid that doesn't begin: its relay may be a stranger's, and send nothing or nonsense.
public sealed partial class MultiplayerManager
{
    /// <summary>How long the player waits without news of his raid until he may leave it, and until he is taken home. An honest relay gives him more time than
    /// that, so both happen before it removes him.</summary>
    private const float SecondsOfPatience = 15, SecondsUntilHome = 45;

    /// <summary>At most how many seconds of ticks count as news. An honest relay's raid begins after about half of that time at the latest, so a relay that
    /// goes on sending ticks can't keep the player waiting without end.</summary>
    private const float MostNews = 90;

    private const string LongWait = "Nothing has come of your raid for a while.";
    private const string GivenUp = "You have given it up before it began for you.";
    private const string SaysNothing = "The server that carries it tells your game nothing of it.";

    /// <summary>The player has waited so long for his raid to begin that he may leave it. He keeps all that he has brought.</summary>
    public bool MayLeave => IsOnline() && !Q.HasBegun && Clock.SinceStart > GameManager.Instance!.MapLoadingStartTime + SecondsOfPatience;

    private NetworkedSession? _awaited;
    private int _lastTick;
    private float _waited, _heard;
    private bool _isLongWaitShown;

    /// <summary>Ends the player's way into his squad's raid if the relay has refused the leader because of his game's rules. Otherwise, the player would wait for
    /// him in vain.</summary>
    private void EndWaitForLeader()
    {
        if (Client is not { IsEntering: true } || SocialManager.Instance is not { Squad: { IsLeader: false } squad } || _roomId != squad.LeaderId) return;
        if (squad.GetSquadMember(_roomId) is not { HasOtherRules: true } leader) return;
        Client.Disconnect();
        ShowJoinFailure($"This server plays by other rules than {leader.DisplayName}'s game{Relay.OneIsOlder}");
    }

    /// <summary>Lets the player leave a raid that doesn't begin, and later takes him home. While ticks arrive, the raid only waits for other players, so that
    /// time doesn't count, up to <c>MostNews</c>. If the player has no character in the raid, all time counts: it may never begin for him.</summary>
    private void EndLongWait()
    {
        var session = IsOnline() && !Q.HasBegun ? SessionRunner.Default?.Session as NetworkedSession : null;
        if (_awaited != session)
        {
            _awaited = session;
            _lastTick = 0;
            _waited = 0;
            _heard = 0;
        }
        if (session == null)
        {
            HideLongWait();
            return;
        }
        var tick = Q.IsRunning ? Q.FV.Number : 0;
        var news = tick > 0 && !Q.Own.IsNone && _heard < MostNews ? (tick - _lastTick) / (float)SessionArguments.GameRate : 0;
        _waited = Math.Max(_waited + Clock.Delta - news, 0);
        _heard += news;
        _lastTick = tick;
        if (_waited > SecondsUntilHome) StopWaiting(SaysNothing);
        else if (_waited > SecondsOfPatience) ShowLongWait();
        else HideLongWait();
    }

    /// <summary><c>why</c>: shown to the player at home.</summary>
    private void StopWaiting(string why)
    {
        _waited = 0;

        // If the player's character is in the raid already, he is asked at home whether he wants to return, as after a lost connection. Otherwise, the raid is
        // called off.
        if (RaidEndManager.Instance is { Open: null } raids) raids.CallOff(why);
        else Client?.Break();
    }

    private void ShowLongWait()
    {
        if (_isLongWaitShown || UIManager.Instance?.GetScreen<DialogScreen>() is not { IsOpen: false }) return;
        _isLongWaitShown = true;
        DialogScreen.Show(
            DialogScreen.DialogType.Info, "Still loading", LongWait, static () => { }, () => StopWaiting(GivenUp), "Keep waiting", "Leave");
    }

    private void HideLongWait()
    {
        if (_isLongWaitShown && DialogScreen.Says(LongWait)) UIManager.Instance!.GetScreen<DialogScreen>()!.Hide();
        _isLongWaitShown = false;
    }
}
