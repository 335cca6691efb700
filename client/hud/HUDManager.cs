namespace Draskel.Client;

/// <summary>The HUD: one layer for raids, another one for the headquarters.</summary>
public sealed partial class HUDManager : Manager<HUDManager>
{
    /// <summary>How long the wipe takes to cover the screen while the player goes through a door, and how long it stays.</summary>
    public const float WipeSeconds = .25f, WipeRest = .5f;
    private const float WipeWay = 5000;

    /// <summary>Health, ammunition and clock: drawn above the screens that the player opens in the middle of a fight.</summary>
    private readonly List<Canvas> _vitals = [];

    /// <summary>The other parts of the raid's layer, hidden while <c>_vitals</c> are lifted.</summary>
    private readonly List<FadeGroup> _others = [];

    private readonly FadeGroup _buildingPins = new();
    private Tween? _tweenMoveTransition;

    public FadeGroup InRaidHUD { get; } = new() { Alpha = 0 };
    public FadeGroup InLobbyHUD { get; } = new();
    public AnnouncementDisplayer AnnouncementDisplayer { get; } = AnnouncementDisplayer.Build();
    public HudLayout HudLayout { get; } = HudLayout.Build();
    public GoalDisplay GoalDisplay { get; } = GoalDisplay.Build(At.Top(0, -96, 560, 24));

    /// <summary>Covers the screen while the player is moved through a door.</summary>
    public UiRect TransitionScreen { get; } = BuildWipe();
    public UiRect HighPing { get; } = BuildLatencyMark();
    public UnlockFeatureUI UnlockFeatureUI { get; } = UnlockFeatureUI.Build().Get<UnlockFeatureUI>()!;

    public static Node Build()
    {
        var manager = new HUDManager();
        return new("HUD") { manager, manager.BuildRaid(), manager.BuildLobby(), RaidTimerExpireVisual.Build() };
    }

    public void DisplayTransition()
    {
        _tweenMoveTransition?.Kill();
        TransitionScreen.Anchored = new(-WipeWay, 0);
        TransitionScreen.Active = true;
        _tweenMoveTransition = Tweens.Sequence()
            .Append(TransitionScreen.Anchored(default, WipeSeconds))
            .Interval(WipeRest)
            .Append(TransitionScreen.Anchored(new(WipeWay, 0), WipeSeconds))
            .Callback(() => TransitionScreen.Active = false);
    }

    protected override void OnCreated()
    {
        base.OnCreated();

        // The raid's layer is shown at `EventOnGameStart`, not when the state changes: a player who returns to a raid that is over gets no such event, and so
        // no layer.
        GameManager.OnStateChange.Subscribe(this, state => Show(home: state == GameManager.State.Lobby));
        SimulationEvents.Subscribe<EventOnGameStart>(this, _ => Show(raid: true));
        SimulationEvents.Subscribe<EventRaidTimerExpired>(this, _ => LogTolvanhex.Game.Log("Raid timer expired"));
        MultiplayerManager.OnDisconnectedEvent.Subscribe(this, Leave);
        MultiplayerManager.OnGoodInternetConnection.Subscribe(this, () => HighPing.Active = false);
        MultiplayerManager.OnBadInternetConnection.Subscribe(this, () =>
        {
            HighPing.Active = true;
            Tracking.TrackEvent("Connection_low_quality");
        });
        UIScreen.OnOpen.Subscribe(this, screen =>
        {
            if (screen is EndScreen) Switch(InRaidHUD, false);

            // If the raid ended while the player was away, he reads its end at home, and the headquarters' HUD would show between the words.
            if (screen is EndScreen && GameManager.IsAtHome) Switch(InLobbyHUD, false);
            if (screen.ShowsHealth) LiftVitals(true);
        });
        UIScreen.OnClose.Subscribe(this, screen =>
        {
            if (screen is EndScreen && GameManager.IsAtHome && UIManager.Instance?.GetVisibleScreen() is not EndScreen) Switch(InLobbyHUD, true);
            if (screen.ShowsHealth) LiftVitals(false);
        });
        HearSquad();
        Switch(InRaidHUD, false);
        this.LogLife("HUDManager");
    }

    protected override void OnFrame()
    {
        // A line at home stands where buildings' pins do. It would cover them only in part.
        _buildingPins.Alpha = DialogueManager.Instance is { Current: not null } ? 0 : 1;
        if (!GameManager.IsInRaid) return;

        // Hides the raid's HUD while the local player is dead or getting up again: he has nothing to steer.
        if (Q.IsRunning && GameManager.Instance!.PlayData.GameMode == GameMode.Raid)
            InRaidHUD.Node.Active = !Q.FV.TryGet(Q.Me, out Health me) || !(me.IsDead || me.IsRecoveringFromRevive);

        // Escape opens the settings in a raid, where there is room for a button only beside the open map. At home a button opens them.
        if (!Keys.Down(Key.Escape)) return;
        if (UIManager.Instance is { UIOpen: false, IsCovered: false } screens) screens.ShowPopup<SettingsScreen>();
    }

    /// <summary>Lifts <c>_vitals</c> above an open screen and hides all other parts, which would show between its panels.</summary>
    private void LiftVitals(bool lifted)
    {
        foreach (var canvas in _vitals) canvas.OverrideSorting = lifted;
        foreach (var part in _others) part.Alpha = lifted ? 0 : 1;
    }

    private static void Switch(FadeGroup layer, bool on)
    {
        layer.Alpha = on ? 1 : 0;
        layer.Interactable = on;
        layer.BlocksHits = on;
    }

    private void Show(bool raid = false, bool home = false)
    {
        Switch(InRaidHUD, raid);
        Switch(InLobbyHUD, home);
    }

    /// <summary>Puts all parts of the HUD back to where they were built: the end of the session has stopped their tweens halfway.</summary>
    private void Leave()
    {
        InRaidHUD.Node.Active = true;
        TransitionScreen.Active = false;
        HighPing.Active = false;
        Node.ResetPose();
        ForgetLessons();
        Show();
    }
}
