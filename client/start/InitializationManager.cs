namespace Draskel.Client;

/// <summary>Shows a splash screen from the program's start until the player stands in his headquarters. Also restarts the game, for example after a lost
/// connection to the server.</summary>
public sealed class InitializationManager : Manager<InitializationManager>
{
    private const float FadeSeconds = 1, FadeDelay = 1, FillSeconds = .3f;

    private double _time;

    public required Slider LoadingSlider { get; init; }
    public required Node SplashCanvas { get; init; }
    public required FadeGroup SplashCanvasGroup { get; init; }

    /// <summary>Restarts the game without saving it, also where the main scene was opened without the start scene.</summary>
    public static void Restart()
    {
        if (Instance is { } start)
        {
            start.ReloadGame(save: false);
            return;
        }
        SocialManager.IsRestart = true;
        Scenes.Load(GameScenes.Main);
    }

    /// <summary>Restarts the game, as if the program had just been started.</summary>
    public void ReloadGame(bool save = true)
    {
        SocialManager.IsRestart = true;
        if (save && GameManager.IsAtHome) SaveManager.Instance?.TrySave();
        if (save) MultiplayerManager.Instance?.PrepareRestart();
        SessionRunner.ShutdownAll();
        Scenes.Load(GameScenes.Start);
    }

    protected override void OnStarted()
    {
        MainThread.Forget(LoadGame(), "Loading the game");
        SocialManager.Notices.OnConnectedEvent.Subscribe(this, OnConnected);
        DebugOptions.ShowsDebugInfo = Prefs.Get("debug_info", 0) == 1;
    }

    private async Task LoadGame()
    {
        while (TrackingManager.Instance is not { IsInitialized: true })
        {
            await MainThread.NextFrame();
            if (!this.Alive()) return;
            Log.Info("Waiting for TrackingManager to be initialized");
        }

        Tracking.TrackEvent("Game_Loading_Started");
        _time = Clock.SinceStart;
        LoadingSlider.Value = 0;
        SplashCanvas.Active = true;
        SplashCanvasGroup.Alpha = 1;
        var loading = Scenes.LoadAsync(GameScenes.Main, add: true);
        while (!loading.Done && SessionRunner.Default == null)
        {
            if (loading.Failure is { } failure)
            {
                StartupError.TellDamage(failure);
                return;
            }
            LoadingSlider.Value = loading.Progress;
            await MainThread.NextFrame();
            if (!this.Alive()) return;
        }
        LoadingSlider.Value(1, FillSeconds);
    }

    private void OnConnected()
    {
        Tracking.TrackEvent("Game_Loading_Ended", new() { ["loading_duration"] = (float)(Clock.SinceStart - _time) });
        Run(HideSplash());
    }

    private IEnumerator<Wait> HideSplash()
    {
        yield return Wait.Until(static () => SessionRunner.Default != null && GameManager.Instance?.LocalView.OrNone() != null);

        // `OnKill` also runs when the fade is cut short: a splash screen that stayed would take all clicks.
        SplashCanvasGroup.Fade(0, FadeSeconds).Delay(FadeDelay).OnKill(() => SplashCanvas.Active = false);
    }
}
