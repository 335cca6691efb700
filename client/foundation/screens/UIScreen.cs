using Draskel.Engine.Themes;

namespace Draskel.Client;

/// Which of the player's currencies are shown with a screen.
public enum TypeCurrencyDisplay { None = 0, Currency = 1, All = 2 }

/// A screen or popup. It opens and closes its own node, and can bring back the one that it replaced.
public abstract class UIScreen : Component
{
    public enum Animation { None = 0, Slide = 1 }

    const float SlideSeconds = .2f;

    /// How far a page rises while it appears.
    public const float Rise = 24;

    Group? fading;

    public static Notice<UIScreen> OnOpen { get; } = new();
    public static Notice<UIScreen> OnClose { get; } = new();

    /// A screen wants a raid for one to stand still, or to go on.
    public static Notice<bool> OnPause { get; } = new();

    public ScreenType TypeScreen { get; init; }
    public BackgroundOverlay? _overlay { get; init; }

    /// The panel that slides. It rests in the middle of the screen.
    public UiRect _content { get; init; } = null!;
    public Animation AnimationType { get; init; }

    /// A tap beside the panel closes it.
    public bool AllowOverlayClose { get; set; } = true;

    /// Nothing of what lies behind it is seen.
    public bool FillsWindow { get; init; }

    /// The world isn't even drawn behind it.
    public virtual bool HidesWorld => FillsWindow;

    /// What it shows is shown once: no banner may lie over it.
    public virtual bool TakesStage => false;

    /// The raid goes on around it: the player's health, his ammunition and the clock stay in sight.
    public bool ShowsHealth { get; init; }

    /// Above the middle, where toasts cover no names and words.
    public float ToastHeight { get; init; } = 250;

    /// The manager knows it.
    public bool Register { get; init; } = true;
    public bool DontPlaySound { get; init; }
    public Clip? OnOpenAudioClip { get; init; }
    public Clip? OnCloseAudioClip { get; init; }
    public bool _pauseGameInSolo { get; init; }
    public TypeCurrencyDisplay CurrencyDisplay { get; init; } = TypeCurrencyDisplay.All;

    public SceneEvent OnOpenEvent { get; } = new();
    public SceneEvent OnCloseEvent { get; } = new();

    public bool IsOpen { get; private set; }

    /// Until it has been shown once.
    public bool FirstTime { get; private set; } = true;
    public string? context { get; private set; }

    /// Hidden when this one is shown, and shown again when this one is hidden.
    public UIScreen? ScreenToDisplayWhenHide { get; set; }

    /// Off: the next hiding brings nobody back.
    public bool OverrideDisplayPreviousScreen { get; set; } = true;

    public abstract bool CanClose { get; }

    /// Off: it counts as no open screen for those who ask whether the player is busy.
    public virtual bool IsInFront => true;

    /// Once, before the first frame.
    public virtual void InitScreen() { }

    /// At the end of the frame in which it was shown: all places are final.
    public abstract void OnShow();
    public abstract void OnHide();

    public virtual void Show() => Open(instantly: false);

    public void Show(string context)
    {
        this.context = context;
        Show();
    }

    public void ShowInstantly() => Open(instantly: true);
    public void SetScreenToDisplayWhenHide(UIScreen? screen) => ScreenToDisplayWhenHide = screen;

    /// The next hiding is for good.
    public virtual void ForgetNext() => ScreenToDisplayWhenHide = null;

    public void Hide()
    {
        if (!CanClose) return;
        Dissolve();
        IsOpen = false;
        if (_pauseGameInSolo) OnPause.Raise(false);
        if (AnimationType == Animation.None)
        {
            Close();
            ShowNext(instantly: true);
            return;
        }

        if (ScreenToDisplayWhenHide == null) _overlay?.Hide();
        OnCloseEvent.Raise();
        OnClose.Raise(this);

        // Who presses something now means what lies behind.
        Node.Get<Canvas>()?.TakesHits = false;

        // Killed tweens end here too, or a closed screen would stay on top.
        Tweens.Kill(_content);
        _content.Anchored(new(0, -Height), SlideSeconds).Ease(Ease.InCirc).OnKill(() =>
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

    /// The rectangle of a whole screen: the darkened ground, and the panel on it. Closed at first.
    protected static UiRect Frame(string name, UIScreen screen)
    {
        var frame = new UiRect(name, At.Full()) { screen };
        if (screen._overlay != null) frame.Add(screen._overlay.Build());
        frame.Add(screen._content);
        frame.Active = false;
        return frame;
    }

    /// What comes in its place.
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
        Tweens.Kill(_content, complete: true);
        if (fading != null) Tweens.Kill(fading, complete: true);
    }

    /// It takes the place of all that was seen.
    bool IsPage => FillsWindow || TakesStage;

    /// From the middle to out of sight.
    float Height => ((UiRect)Node).Size.Y;

    void Open(bool instantly)
    {
        if (IsOpen) return;
        if (!instantly && IsPage) Picture.Dissolve(Motion.Panel);

        // One that still slides out is first put away.
        Tweens.Kill(_content);
        var canvas = Node.Get<Canvas>() ?? Node.Add<Canvas>();
        canvas.OverrideSorting = canvas.IsScreen = canvas.TakesHits = true;
        Node.Active = true;
        ((UiRect)Node).SetLast();
        _overlay?.Show(fades: !instantly && ScreenToDisplayWhenHide == null);
        _content.Anchored = default;
        if (!instantly) Appear();

        IsOpen = true;
        OnOpenEvent.Raise();
        OnOpen.Raise(this);
        Run(Refresh());
        ScreenToDisplayWhenHide?.HideInstantly();
        if (_pauseGameInSolo) OnPause.Raise(true);
    }

    /// Panels come from below. A page rises a little while it comes through the last picture. What lies over a living world only fades in.
    void Appear()
    {
        if (AnimationType == Animation.Slide)
            _content.Anchored(default, SlideSeconds).Ease(Ease.OutExpo).From(new Vector2(0, -Height));
        else if (IsPage && !TakesStage)
            _content.Anchored(default, Motion.Panel).Ease(Ease.OutCubic).From(new Vector2(0, -Rise));
        else if (!IsPage && (fading != null || _content.Get<Group>() == null))
        {
            fading ??= _content.Add<Group>();
            fading.Fade(1, Motion.Panel).Ease(Ease.OutCubic).From(0f).OnKill(() => fading.Alpha = 1);
        }
    }

    IEnumerator<Wait> Refresh()
    {
        Canvas.ForceUpdate();
        yield return Wait.EndOfFrame;
        foreach (var fitter in _content.AllInChildren<Fitter>())
        {
            if (!fitter.Enabled) continue;
            fitter.Enabled = false;
            fitter.Enabled = true;
        }

        // Shown and hidden in one frame: nothing has been seen.
        if (!IsOpen) yield break;
        OnShow();
        _overlay?.SetClosing(CloseByTap);
        FirstTime = false;
    }

    /// Asked at each tap: a dialog may get other buttons while it is open.
    void CloseByTap()
    {
        if (AllowOverlayClose) Hide();
    }

    /// What doesn't slide out of sight.
    void Dissolve()
    {
        if (IsOpen && AnimationType == Animation.None) Picture.Dissolve(Motion.Hover, isCovered: FillsWindow);
    }

    void Close()
    {
        Node.Active = false;
        OnHide();
        OnCloseEvent.Raise();
        OnClose.Raise(this);
    }
}
