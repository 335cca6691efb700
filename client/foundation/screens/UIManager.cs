using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>Manages all screens, and what lies over them: covers, blockers, banners and toasts.</summary>
public sealed class UIManager : Manager<UIManager>
{
    public readonly record struct InGameNotification(
        Sprite? Icon, string Title, Func<string> Message, Action? OnTap, Func<bool>? IsTrue, bool IsForHome);

    private readonly List<UIScreen> _screens = [];
    private readonly List<InGameNotification> _notificationQueue = [];
    private InGameNotification _shownNotice;
    private bool _isNotificationShowing, _isShownInHead;
    private NotificationTextUI? _toast;

    public static Notice OnNotificationPopup { get; } = new();

    /// <summary>The cover that hides the screens while a session begins.</summary>
    public required Node LoadingScreen { get; init; }
    public required Node ReconnectText { get; init; }
    public required Node RaycastBlockObj { get; init; }
    public required Node RaycastBlockTutorial { get; init; }
    public required UiRect NotificationContainer { get; init; }

    /// <summary>Whether the player can tap banners. Not in raids, where they would take his shots.</summary>
    public bool CanTapNotices
    {
        get => NotificationContainer.Get<FadeGroup>()!.BlocksHits;
        set => NotificationContainer.Get<FadeGroup>()!.BlocksHits = value;
    }

    /// <summary>Whether new banners have to wait, because something else stands in their place, such as a dialogue or the announcement of a new feature. The
    /// HUD sets this.</summary>
    public Func<bool> HoldsNotices { get; set; } = static () => false;

    public IReadOnlyList<UIScreen> Screens => _screens;

    /// <summary>Whether a menu entry that was just unlocked is being presented to the player. Dialogues and other news wait until that is over.</summary>
    public bool AnimationIconOngoing { get; set; }

    /// <summary>Whether buttons are blocked. Those with <c>IgnoresBlocker</c> still work.</summary>
    public bool IsRaycastBlocked { get; private set; }

    public bool IsLoading => LoadingScreen.Active || LoadingCover.IsSplashing;

    /// <summary>Whether a cover or a blocker lies over the screens.</summary>
    public bool IsCovered => IsLoading || RaycastBlockObj.Active || RaycastBlockTutorial.Active;

    public bool UIOpen => _screens.Exists(static screen => screen.IsOpen);

    /// <summary>Whether a screen is open that pauses a raid if the player plays it alone, such as the settings. A raid with other players goes on behind it, so
    /// news that is shown for a moment has to wait.</summary>
    public bool IsMenuOpen => _screens.Exists(static screen => screen is { IsOpen: true, PauseGameInSolo: true });

    public bool IsUIOpen() => GetVisibleScreen() != null;
    public UIScreen? GetVisibleScreen() => _screens.Find(static screen => screen is { IsOpen: true, IsInFront: true });

    /// <summary>Whether no cover, blocker or screen is open, so that the player would see something new at once. Screens whose <c>IsInFront</c> is false don't
    /// count.</summary>
    public bool IsClear => !IsCovered && !IsUIOpen();

    /// <summary>Whether a banner is shown or waiting. A new one would come after it.</summary>
    public bool IsNotifying => _isNotificationShowing || _notificationQueue.Count > 0;

    /// <summary>Whether a banner with this title is shown or waiting.</summary>
    public bool HasNotification(string title) =>
        (_isNotificationShowing && _shownNotice.Title == title) || _notificationQueue.Exists(notice => notice.Title == title);

    public T? GetScreen<T>() where T : UIScreen => (T?)_screens.Find(static screen => screen is T);
    public UIScreen? GetScreen(ScreenType type) => _screens.Find(screen => screen.TypeScreen == type);
    public void ShowPopup<T>() where T : UIScreen => GetScreen<T>()?.Show();
    public void HidePopup<T>() where T : UIScreen => GetScreen<T>()?.Hide();

    /// <summary>Closes the screens for good: none of them brings back the one that it replaced.</summary>
    public void HideAll(UIScreen? except = null)
    {
        foreach (var screen in _screens) screen.ForgetNext();
        foreach (var screen in _screens)
            if (screen.IsOpen && screen != except) screen.Hide();
    }

    public void BlockRaycast(bool block) => RaycastBlockObj.Active = IsRaycastBlocked = block;
    public void BlockRaycastTutorial(bool block) => RaycastBlockTutorial.Active = block;
    public void ShowReconnecting() => ReconnectText.Active = true;
    public void HideReconnecting() => ReconnectText.Active = false;

    public void HideLoading()
    {
        // The splash of the program's start fades by itself. Without it, the cover dissolves here.
        if (LoadingScreen.Active && !LoadingCover.IsSplashing) FrameOutput.Dissolve(MotionTimes.Panel, isCovered: true);
        LoadingScreen.Active = false;
    }

    public void ShowLoading(string words = LoadingCover.Loading)
    {
        LoadingScreen.Get<LoadingCover>()?.Say(words);
        LoadingScreen.Active = true;
    }

    /// <summary>Shows a line that disappears by itself. <c>isTrue</c>: once it gives false, the line disappears at once.</summary>
    public static void Toast(string text, ToastKind meaning = ToastKind.Careful, Func<bool>? isTrue = null)
    {
        if (Instance is not { } manager) return;
        var screen = manager.GetVisibleScreen() ?? manager._screens.Find(static screen => screen.IsOpen);
        // Ends the last toast if it says the same: the two would lie on top of each other.
        if (manager._toast.OrNone() is { } last && last.Says(text)) last.End();
        manager._toast = NotificationTextUI.Spawn(text, manager.Node, meaning, screen?.ToastHeight ?? NotificationTextUI.StandsAt);
        manager._toast.IsTrue = isTrue;
    }

    /// <summary>Queues a banner. <c>onTap</c>: what a tap on it does. Such a banner is never shown in a raid if it was queued at home: the player sees it when
    /// he is back. <c>isTrue</c>: once it gives false, the banner is removed.</summary>
    public static void Notify(Sprite? icon, string title, string message, Action? onTap, Func<bool>? isTrue = null) =>
        Notify(icon, title, () => message, onTap, isTrue);

    /// <summary>Queues a banner whose text is decided only when it is shown. <c>message</c>: gives that text.</summary>
    public static void Notify(Sprite? icon, string title, Func<string> message, Action? onTap, Func<bool>? isTrue = null)
    {
        if (Instance is { } manager)
            manager._notificationQueue.Add(new(icon, title, message, onTap, isTrue, IsForHome: onTap != null && manager.CanTapNotices));
    }

    /// <summary>The screens, and what lies over them.</summary>
    public static UiRect Build(UiRect[] screens)
    {
        var loading = LoadingCover.Build("Loading");

        // The note "Reconnecting…" lies over every page: it explains why nothing happens there.
        var reconnecting = new UiRect("Reconnecting", At.Top(0, -56, 264, 56))
        {
            Over(SortingOrders.Banners),
            new Plate(PlateStyle.Glass) { HitTarget = false },
            new Text { Value = "Reconnecting…", Style = Theme.Label, HitTarget = false },
        };
        var blocker = Blocker("Blocker");
        var lessonBlocker = Blocker("Lesson blocker");
        lessonBlocker.Add(new Plate(PlateStyle.Dim));
        var notices = new UiRect("Notices", At.Top(0, -56, NotificationPopup.Width, 10)) { Over(SortingOrders.Banners), new FadeGroup() };
        reconnecting.Active = false;
        return new UiRect("Screens", At.Full())
        {
            new Canvas { SortingOrder = SortingOrders.Screens },
            new UIManager
            {
                LoadingScreen = loading, ReconnectText = reconnecting,
                RaycastBlockObj = blocker, RaycastBlockTutorial = lessonBlocker, NotificationContainer = notices,
            },
            screens,
            notices, reconnecting, blocker, lessonBlocker, loading,
        };
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        foreach (var screen in Node.AllInChildren<UIScreen>(inactive: true))
            if (screen.Register) _screens.Add(screen);

        LogTolvanhex.Game.Log("[UI Manager] - Register");
    }

    protected override void OnStarted()
    {
        foreach (var screen in _screens) screen.InitScreen();
    }

    protected override void OnLateFrame()
    {
        FrameOutput.IsWorldSeen = !_screens.Exists(static screen => screen is { IsOpen: true, HidesWorld: true });
        FrameOutput.AreWordsSeen = !_screens.Exists(static screen => screen is { IsOpen: true, TakesStage: true });
    }

    protected override void OnDestroyed()
    {
        FrameOutput.IsWorldSeen = FrameOutput.AreWordsSeen = true;
        LogTolvanhex.Game.Log("[UI Manager] - UnRegister");
    }

    protected override void OnFrame()
    {
        // Hides banners while a screen shows something that is shown only once, and while the menu of a raid is open, whose buttons they could cover.
        if (GetVisibleScreen() is { TakesStage: true } || IsMenuOpen && !CanTapNotices)
        {
            if (_isNotificationShowing) Withdraw();
            return;
        }

        _notificationQueue.RemoveAll(static notice => notice.IsTrue?.Invoke() == false);
        if (_isNotificationShowing && _shownNotice.IsTrue?.Invoke() == false)
            NotificationContainer.InChildren<NotificationPopup>()?.Withdraw();

        var isPageOpen = _screens.Exists(static screen => screen is { IsOpen: true, FillsWindow: true });
        if (_isNotificationShowing && IsInWay(isPageOpen)) Withdraw();
        if (_notificationQueue.Count == 0 || _isNotificationShowing || HoldsNotices()) return;
        var first = _notificationQueue.FindIndex(CanTapNotices ? static _ => true : static notice => !notice.IsForHome);
        if (first < 0) return;
        var next = _notificationQueue[first];
        _notificationQueue.RemoveAt(first);
        _shownNotice = next;
        _isNotificationShowing = true;
        _isShownInHead = isPageOpen;
        OnNotificationPopup.Raise();
        var popup = Content.New(nameof(NotificationPopup), NotificationContainer).Get<NotificationPopup>()!;
        popup.Setup(next.Icon, next.Title, next.Message(), next.OnTap);
        popup.Play(inHead: isPageOpen, gone: () => _isNotificationShowing = false);
    }

    /// <summary>Whether the visible banner has to be withdrawn, to be shown again at another place or later. While a page is open, banners stand in the page's
    /// head, because lower down they would take its presses. So a banner has to move when a page opens or closes. In the head, it also makes way for a
    /// dialogue.</summary>
    private bool IsInWay(bool isPageOpen) => _isShownInHead != isPageOpen || _isShownInHead && !IsCovered && HoldsNotices();

    /// <summary>Takes the banner away, and queues it again as the first.</summary>
    private void Withdraw()
    {
        _notificationQueue.Insert(0, _shownNotice);
        NotificationContainer.InChildren<NotificationPopup>()?.Withdraw();
    }

    private static Canvas Over(int order) => new() { OverrideSorting = true, SortingOrder = order };

    private static UiRect Blocker(string name)
    {
        var blocker = new UiRect(name, At.Full()) { Over(SortingOrders.Blockers), new CustomGraphic(static (_, _) => { }) };
        blocker.Active = false;
        return blocker;
    }
}
