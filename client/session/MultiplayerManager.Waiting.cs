using Draskel.Online;

namespace Draskel.Client;

// Ends the wait for a raid that doesn't begin: its relay may be a stranger's, and send nothing or nonsense.
public sealed partial class MultiplayerManager
{
    /// <summary>How long the player waits without news of his raid until he may leave it, and until he is taken home. An honest relay gives him more time than
    /// that, so both happen before it removes him.</summary>
    const float SecondsOfPatience = 15, SecondsUntilHome = 45;

    /// <summary>At most how many seconds of ticks count as news. An honest relay's raid begins after about half of that time at the latest, so a relay that
    /// goes on sending ticks can't keep the player waiting without end.</summary>
    const float MostNews = 90;

    const string LongWait = "Nothing has come of your raid for a while.";
    const string GivenUp = "You have given it up before it began for you.";
    const string SaysNothing = "The server that carries it tells your game nothing of it.";

    /// <summary>The player has waited so long for his raid to begin that he may leave it. He keeps all that he has brought.</summary>
    public bool MayLeave => IsOnline() && !Q.HasBegun && Clock.SinceStart > GameManager.Instance!.MapLoadingStartTime + SecondsOfPatience;

    NetworkedSession? awaited;
    int lastTick;
    float waited, heard;
    bool isLongWaitShown;

    /// <summary>Lets the player leave a raid that doesn't begin, and later takes him home. Time with ticks doesn't count, up to <c>MostNews</c>: the raid only
    /// waits for other players. Without a character there, all time counts, since the raid may never begin for him.</summary>
    void EndLongWait()
    {
        var session = IsOnline() && !Q.HasBegun ? SessionRunner.Default?.Session as NetworkedSession : null;
        if (awaited != session)
        {
            awaited = session;
            lastTick = 0;
            waited = 0;
            heard = 0;
        }
        if (session == null)
        {
            HideLongWait();
            return;
        }
        var tick = Q.IsRunning ? Q.FV.Number : 0;
        var news = tick > 0 && !Q.Own.IsNone && heard < MostNews ? (tick - lastTick) / (float)SessionArguments.GameRate : 0;
        waited = Math.Max(waited + Clock.Delta - news, 0);
        heard += news;
        lastTick = tick;
        if (waited > SecondsUntilHome) StopWaiting(SaysNothing);
        else if (waited > SecondsOfPatience) ShowLongWait();
        else HideLongWait();
    }

    /// <summary><c>why</c>: shown to the player at home.</summary>
    void StopWaiting(string why)
    {
        waited = 0;

        // A player who has a character there is asked whether he wants back, as after a lost connection.
        if (RaidEndManager.Instance is { Open: null } raids) raids.CallOff(why);
        else Client?.Break();
    }

    void ShowLongWait()
    {
        if (isLongWaitShown || UIManager.Instance?.GetScreen<DialogScreen>() is not { IsOpen: false }) return;
        isLongWaitShown = true;
        DialogScreen.Show(
            DialogScreen.DialogType.Info, "Still loading", LongWait, static () => { }, () => StopWaiting(GivenUp), "Keep waiting", "Leave");
    }

    void HideLongWait()
    {
        if (isLongWaitShown && DialogScreen.Says(LongWait)) UIManager.Instance!.GetScreen<DialogScreen>()!.Hide();
        isLongWaitShown = false;
    }
}
