/*
 * Join brings the player home, lets Lin open a squad through EnterLin, and then joins it as a
 * guest.
 */
using Draskel.Online;

namespace Draskel.Client.Tests;

/// <summary>The player at this machine, and Lin, who plays elsewhere and leads his squad.</summary>
public abstract class MateTest : PlayedTest
{
    protected static bool IsShown => UIManager.Instance!.GetScreen<MatchmakingScreen>()!.IsOpen;

    protected FakeClient Join()
    {
        StartAtHome();
        var (lin, squad) = EnterLin();
        // Joining runs on the main thread without being awaited, so the member count tells when it
        // is done.
        MainThread.Post(() => MainThread.Forget(SocialManager.Instance!.Squad.JoinSquad(squad.Id), "Joining"));
        Until(static () => SocialManager.Instance!.Squad.Members.Count > 1, "The squad");
        Frame(8);
        return lin;
    }

    protected (FakeClient, Party) EnterLin()
    {
        var lin = Backend.Enter("Lin");
        return (lin, OpenSquad(lin));
    }
}
