namespace Draskel.Client;

/// <summary>Shows a splash screen from the program's start until the player stands in his headquarters. Also restarts the game, for example after a lost
/// connection to the server.</summary>
public sealed class InitializationManager : Manager<InitializationManager>
{
    const float FadeSeconds = 1, FadeDelay = 1, FillSeconds = .3f;

    double time;

    public required Slider _loadingSlider { get; init; }
    public required Node _splashCanvas { get; init; }
    public required FadeGroup _splashCanvasGroup { get; init; }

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
        DebugOptions.showDebugInfo = Prefs.Get("debug_info", 0) == 1;
    }

    async Task LoadGame()
    {
        while (TrackingManager.Instance is not { IsInitialized: true })
        {
            await MainThread.NextFrame();
            if (!this.Alive()) return;
            Log.Info("Waiting for TrackingManager to be initialized");
        }

        Tracking.TrackEvent("Game_Loading_Started");
        time = Clock.SinceStart;
        _loadingSlider.Value = 0;
        _splashCanvas.Active = true;
        _splashCanvasGroup.Alpha = 1;
        var loading = Scenes.LoadAsync(GameScenes.Main, add: true);
        while (!loading.Done && SessionRunner.Default == null)
        {
            if (loading.Failure is { } failure)
            {
                StartupError.TellDamage(failure);
                return;
            }
            _loadingSlider.Value = loading.Progress;
            await MainThread.NextFrame();
            if (!this.Alive()) return;
        }
        _loadingSlider.Value(1, FillSeconds);
    }

    void OnConnected()
    {
        Tracking.TrackEvent("Game_Loading_Ended", new() { ["loading_duration"] = (float)(Clock.SinceStart - time) });
        Run(HideSplash());
    }

    IEnumerator<Wait> HideSplash()
    {
        yield return Wait.Until(static () => SessionRunner.Default != null && GameManager.Instance?.LocalView.OrNone() != null);

        // `OnKill` also runs when the fade is cut short: a splash screen that stayed would take all clicks.
        _splashCanvasGroup.Fade(0, FadeSeconds).Delay(FadeDelay).OnKill(() => _splashCanvas.Active = false);
    }
}
