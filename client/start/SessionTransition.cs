namespace Draskel.Client;

/// <summary>Clears the screens for a raid, and covers the way from one session to the next.</summary>
public sealed class SessionTransition : Component
{
    protected override void OnCreated()
    {
        GameManager.OnStateChange.Subscribe(this, static state =>
        {
            // A player who is home again has to say again that he is ready.
            if (state == GameManager.State.Lobby && SocialManager.Instance is { Matchmaking.IsReady: true } social)
                social.Matchmaking.SetReadyStatus(false);

            if (state == GameManager.State.Game && UIManager.Instance is { } screens) Cover(screens);
        });
        SocialManager.Notices.OnMatchmakerStarted.Subscribe(this, static () => UIManager.Instance?.ShowPopup<MatchIntroScreen>());
        SocialManager.Notices.OnMatchmakerRemoved.Subscribe(this, static () =>
        {
            if (UIManager.Instance?.GetScreen<MatchIntroScreen>() is { IsOpen: true } intro) intro.Hide();
        });
        SimulationEvents.Subscribe<EventOnGameStart>(this, _ => Run(Uncover()));
        MultiplayerManager.OnDisconnectedEvent.Subscribe(this, static () => UIManager.Instance?.ShowLoading());
    }

    /// <summary>Covers the loading of a raid. On the way into a match, the player sees who comes along instead.</summary>
    private static void Cover(UIManager screens)
    {
        var intro = SocialManager.Instance is { Matchmaking.IsInMatchOrFakeMatch: true } ? screens.GetScreen<MatchIntroScreen>() : null;
        screens.HideAll(except: intro);
        if (intro == null) screens.ShowLoading(MultiplayerManager.Instance is { IsInPrivateRoom: true } ? "Waiting for others…" : Client.LoadingCover.Loading);
        else intro.Show();
    }

    private static IEnumerator<Wait> Uncover()
    {
        yield return Wait.EndOfFrame;
        UIManager.Instance?.HideLoading();
    }
}
