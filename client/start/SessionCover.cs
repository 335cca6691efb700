namespace Draskel.Client;

/// Clears the screens for a raid, and covers the way from one session to the next.
public sealed class SessionCover : Component
{
    protected override void OnCreated()
    {
        GameManager.OnStateChange.Subscribe(this, static state =>
        {
            if (state != GameManager.State.Game || UIManager.Instance is not { } screens) return;
            screens.HideAll();
            screens.ShowLoading();
        });
        SimulationEvents.Subscribe<EventOnGameStart>(this, _ => Run(Uncover()));
        MultiplayerManager.OnDisconnectedEvent.Subscribe(this, static () => UIManager.Instance?.ShowLoading());
    }

    static IEnumerator<Wait> Uncover()
    {
        yield return Wait.EndOfFrame;
        UIManager.Instance?.HideLoading();
    }
}
