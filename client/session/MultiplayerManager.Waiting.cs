using Draskel.Online;

namespace Draskel.Client;

// Nobody waits for a raid without an end: its relay may be anybody's, and say nothing of it, or nonsense.
public sealed partial class MultiplayerManager
{
    /// In which nothing comes of it. From the first on the player may leave. After the second he is brought home, before an honest relay throws him out.
    const float SecondsOfPatience = 15, SecondsUntilHome = 45;

    /// Ticks count for no more than this. Raids begin after half of it, whatever a relay's frame may say.
    const float MostNews = 90;

    const string LongWait = "Nothing has come of your raid for a while.";
    const string GivenUp = "You have given it up before it began for you.";
    const string SaysNothing = "The server that carries it tells your game nothing of it.";

    /// His raid hasn't begun so long after he has set out for it: he may think better of it, and keeps all that he has brought.
    public bool MayLeave => IsOnline() && !Q.HasBegun && Clock.SinceStart > GameManager.Instance!.MapLoadingStartTime + SecondsOfPatience;

    NetworkedSession? awaited;
    int lastTick;
    float waited, heard;
    bool isPatient;

    /// He hasn't seen it begin in this session. While others are awaited its ticks go on. Without his character they mean nothing: it may never begin.
    void EndLongWait()
    {
        var session = IsOnline() && !Q.HasBegun ? SessionRunner.Default?.Session as NetworkedSession : null;
        if (awaited != session) (awaited, lastTick, waited, heard) = (session, 0, 0, 0);
        if (session == null)
        {
            Forgive();
            return;
        }
        var tick = Q.IsRunning ? Q.FV.Number : 0;
        var news = tick > 0 && !Q.Own.IsNone && heard < MostNews ? (tick - lastTick) / (float)SessionArguments.GameRate : 0;
        (waited, heard, lastTick) = (Math.Max(waited + Clock.Delta - news, 0), heard + news, tick);
        if (waited > SecondsUntilHome) StopWaiting(SaysNothing);
        else if (waited > SecondsOfPatience) AskForPatience();
        else Forgive();
    }

    /// `why`: for him to read at home.
    void StopWaiting(string why)
    {
        waited = 0;

        // Whoever has a character there is asked whether he wants back, as when his line breaks.
        if (RaidEndManager.Instance is { Open: null } raids) raids.CallOff(why);
        else Client?.Break();
    }

    void AskForPatience()
    {
        if (isPatient || UIManager.Instance?.GetScreen<DialogScreen>() is not { IsOpen: false }) return;
        isPatient = true;
        DialogScreen.Show(DialogScreen.DialogType.Info, "Still loading", LongWait, static () => { }, () => StopWaiting(GivenUp), "Keep waiting", "Leave");
    }

    void Forgive()
    {
        if (isPatient && DialogScreen.Says(LongWait)) UIManager.Instance!.GetScreen<DialogScreen>()!.Hide();
        isPatient = false;
    }
}
