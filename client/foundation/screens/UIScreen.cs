using Draskel.Engine.Themes;

namespace Draskel.Client;

/// <summary>Which of the player's currencies are shown with a screen.</summary>
public enum TypeCurrencyDisplay { None = 0, Currency = 1, All = 2 }

/// <summary>A screen or popup. It opens and closes its own node, and can bring back the one that it replaced.</summary>
public abstract class UIScreen : Component
{
    public enum Animation { None = 0, Slide = 1 }

    private const float SlideSeconds = .2f;

    /// <summary>How far a page rises while it appears.</summary>
    public const float Rise = 24;

    private FadeGroup? _fading;
    private HasteCover? _cover;

    public static Notice<UIScreen> OnOpen { get; } = new();
    public static Notice<UIScreen> OnClose { get; } = new();

    /// <summary>Raised when a screen wants to pause the raid (true), or to let it go on (false). Only a raid that the player plays alone is paused.</summary>
    public static Notice<bool> OnPause { get; } = new();

    public ScreenType TypeScreen { get; init; }
    public BackgroundOverlay? Overlay { get; init; }

    /// <summary>The screen's panel or page. It rests in the middle of the window.</summary>
    public UiRect Content { get; init; } = null!;
    public Animation AnimationType { get; init; }

    /// <summary>Whether a tap beside the panel closes the screen.</summary>
    public bool AllowOverlayClose { get; set; } = true;

    /// <summary>Whether the screen hides all that lies behind it.</summary>
    public bool FillsWindow { get; init; }

    /// <summary>Whether the world isn't drawn while the screen is open.</summary>
    public virtual bool HidesWorld => FillsWindow;

    /// <summary>Whether the screen shows something that is shown only once: no banner may lie over it.</summary>
    public virtual bool TakesStage => false;

    /// <summary>Whether the screen may open by itself, while the player presses something else. If it does, it ignores his presses for a moment.</summary>
    protected virtual bool MayOpenByItself => TakesStage;

    /// <summary>True: the raid goes on around the screen. The player's health, his ammunition and the clock stay in sight.</summary>
    public bool ShowsHealth { get; init; }

    /// <summary>How far above the middle toasts stand, so that they cover no names and words of this screen.</summary>
    public float ToastHeight { get; init; } = 250;

    /// <summary>False: <c>UIManager</c> doesn't manage this screen.</summary>
    public bool Register { get; init; } = true;
    public bool DontPlaySound { get; init; }
    public Clip? OnOpenAudioClip { get; init; }
    public Clip? OnCloseAudioClip { get; init; }
    public bool PauseGameInSolo { get; init; }
    public TypeCurrencyDisplay CurrencyDisplay { get; init; } = TypeCurrencyDisplay.All;

    public SceneEvent OnOpenEvent { get; } = new();
    public SceneEvent OnCloseEvent { get; } = new();

    public bool IsOpen { get; private set; }

    /// <summary>True until the screen has been shown once.</summary>
    public bool FirstTime { get; private set; } = true;
    public string? Context { get; private set; }

    /// <summary>The screen that this one has replaced. It is shown again when this one is hidden.</summary>
    public UIScreen? ScreenToDisplayWhenHide { get; set; }

    /// <summary>False: the next time this screen is hidden, the one that it replaced doesn't come back.</summary>
    public bool OverrideDisplayPreviousScreen { get; set; } = true;

    public abstract bool CanClose { get; }

    /// <summary>False: <c>UIManager</c> doesn't count this screen as open when it checks whether the player is busy. The squad's screen is such a
    /// one.</summary>
    public virtual bool IsInFront => true;

    /// <summary>Called once, before the first frame.</summary>
    public virtual void InitScreen() { }

    /// <summary>Called at the end of the frame in which the screen was shown, when the layout is final.</summary>
    public abstract void OnShow();
    public abstract void OnHide();

    public virtual void Show() => Open(instantly: false);

    public void Show(string context)
    {
        this.Context = context;
        Show();
    }

    public void ShowInstantly() => Open(instantly: true);
    public void SetScreenToDisplayWhenHide(UIScreen? screen) => ScreenToDisplayWhenHide = screen;

    /// <summary>The next time this screen is hidden, no other one comes back.</summary>
    public virtual void ForgetNext() => ScreenToDisplayWhenHide = null;

    public void Hide()
    {
        if (!CanClose) return;
        Dissolve();
        IsOpen = false;
        if (PauseGameInSolo) OnPause.Raise(false);
        if (AnimationType == Animation.None)
        {
            Close();
            ShowNext(instantly: true);
            return;
        }

        if (ScreenToDisplayWhenHide == null) Overlay?.Hide();
        OnCloseEvent.Raise();
        OnClose.Raise(this);

        // While it slides out, the player's presses are meant for what lies behind it.
        Node.Get<Canvas>()?.TakesHits = false;

        // The screen is closed in `OnKill`, which also runs if the tween is stopped early. Otherwise, it could stay in front for good.
        Tweens.Kill(Content);
        Content.Anchored(new(0, -Height), SlideSeconds).Ease(Ease.InCirc).OnKill(() =>
        {
            if (!this.Alive() || IsOpen) return;
            Node.Active = false;
            ShowNext(instantly: true);
        });
        OnHide();
    }

    public void HideInstantly()
    {
        if (!CanClose) return;
        Dissolve();
        IsOpen = false;
        Close();
        ShowNext(instantly: false);
    }

    /// <summary>The rectangle of a whole screen: the darkened ground, and the panel on it. Closed at first.</summary>
    protected static UiRect Frame(string name, UIScreen screen)
    {
        var frame = new UiRect(name, At.Full()) { screen };
        if (screen.Overlay != null) frame.Add(screen.Overlay.Build());
        frame.Add(screen.Content);
        frame.Active = false;
        return frame;
    }

    /// <summary>For a moment, ignores fingers and keys alike: the player can't have read what they would press.</summary>
    protected void IgnoreHaste()
    {
        if (_cover == null) Node.Add(new UiRect("Haste", At.Full()) { (_cover = new()) });
        _cover.Begin();
    }

    /// <summary>Shows what comes after this screen: the one that it replaced, if there is any.</summary>
    protected virtual void ShowNext(bool instantly)
    {
        if (OverrideDisplayPreviousScreen)
        {
            var last = ScreenToDisplayWhenHide;
            ScreenToDisplayWhenHide = null;
            if (instantly) last?.ShowInstantly();
            else last?.Show();
        }
        OverrideDisplayPreviousScreen = true;
    }

    protected override void OnDisabled()
    {
        Tweens.Kill(Content, complete: true);
        if (_fading != null) Tweens.Kill(_fading, complete: true);
    }

    /// <summary>Whether the screen replaces the whole picture, unlike a panel.</summary>
    private bool IsPage => FillsWindow || TakesStage;

    /// <summary>How far the panel slides from the middle until it is out of sight.</summary>
    private float Height => ((UiRect)Node).Size.Y;

    private void Open(bool instantly)
    {
        if (IsOpen) return;
        if (!instantly && IsPage) FrameOutput.Dissolve(MotionTimes.Panel);

        // Ends the movement of a screen that is still sliding out.
        Tweens.Kill(Content);
        var canvas = Node.Get<Canvas>() ?? Node.Add<Canvas>();
        canvas.OverrideSorting = canvas.IsScreen = canvas.TakesHits = true;
        Node.Active = true;
        ((UiRect)Node).SetLast();
        Overlay?.Show(fades: !instantly && ScreenToDisplayWhenHide == null);
        Content.Anchored = default;
        if (!instantly) Appear();
        if (MayOpenByItself && !instantly && !Fingers.AreHandled) IgnoreHaste();

        IsOpen = true;
        OnOpenEvent.Raise();
        OnOpen.Raise(this);
        Run(Refresh());
        ScreenToDisplayWhenHide?.HideInstantly();
        if (PauseGameInSolo) OnPause.Raise(true);
    }

    /// <summary>Lets the screen appear. With <c>Animation.Slide</c>, its panel slides in from below. Otherwise, a page rises a little while the last picture
    /// dissolves, and a panel fades in. A screen that takes the stage only dissolves in.</summary>
    private void Appear()
    {
        if (AnimationType == Animation.Slide)
            Content.Anchored(default, SlideSeconds).Ease(Ease.OutExpo).From(new Vector2(0, -Height));
        else if (IsPage && !TakesStage)
            Content.Anchored(default, MotionTimes.Panel).Ease(Ease.OutCubic).From(new Vector2(0, -Rise));
        else if (!IsPage && (_fading != null || Content.Get<FadeGroup>() == null))
        {
            _fading ??= Content.Add<FadeGroup>();
            _fading.Fade(1, MotionTimes.Panel).Ease(Ease.OutCubic).From(0f).OnKill(() => _fading.Alpha = 1);
        }
    }

    private IEnumerator<Wait> Refresh()
    {
        Canvas.ForceUpdate();
        yield return Wait.EndOfFrame;
        foreach (var fitter in Content.AllInChildren<Fitter>())
        {
            if (!fitter.Enabled) continue;
            fitter.Enabled = false;
            fitter.Enabled = true;
        }

        // The screen was shown and hidden in the same frame, so the player hasn't seen it.
        if (!IsOpen) yield break;
        OnShow();
        Overlay?.SetClosing(CloseByTap);
        FirstTime = false;
    }

    /// <summary>Closes the screen after a tap beside its panel. <c>AllowOverlayClose</c> is read only now, because a dialog may change while it is
    /// open.</summary>
    private void CloseByTap()
    {
        if (AllowOverlayClose) Hide();
    }

    /// <summary>Dissolves the picture of the screen that closes, unless it slides out.</summary>
    private void Dissolve()
    {
        if (IsOpen && AnimationType == Animation.None) FrameOutput.Dissolve(MotionTimes.Hover, isCovered: FillsWindow);
    }

    private void Close()
    {
        Node.Active = false;
        OnHide();
        OnCloseEvent.Raise();
        OnClose.Raise(this);
    }
}
