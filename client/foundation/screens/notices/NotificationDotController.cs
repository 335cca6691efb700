using Draskel.Engine.Drawing;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>A badge that counts what is new behind a button. If the button leads to other buttons with badges, its badge can add their numbers to its own. A
/// badge is hidden while there is nothing new.</summary>
public sealed class NotificationDotController : Graphic
{
    readonly List<NotificationDotController> notificationDotsToListenTo = [];
    int _notificationCount;
    float sinceChange = 1;

    public NotificationDotController() => HitTarget = false;

    public Notice<NotificationDotController> OnNotificationCountChanged { get; } = new();

    /// <summary>False: the badge's own count is 0, and badges that add it up leave it out.</summary>
    public bool isActive { get; set; } = true;

    /// <summary>False: "!" instead of a number.</summary>
    public bool showCount { get; init; } = true;

    /// <summary>False: all badges that this one adds up count as one together, whatever their numbers are.</summary>
    public bool useSum { get; init; } = true;
    public bool _isFree { get; init; }
    public IReadOnlyList<NotificationDotController> _notificationDotsToListenTo { get; init; } = [];

    /// <summary>The badge's own count, together with those of the badges that it adds up (see <c>useSum</c>). 0: the badge is hidden.</summary>
    public int totalNotificationCount { get; private set; }

    /// <summary>The words on the badge.</summary>
    public string notificationText { get; private set; } = "";

    /// <summary>The badge's own count, without those of the badges that it adds up.</summary>
    public int notificationCount
    {
        get => isActive ? _notificationCount : 0;
        set
        {
            if (value == _notificationCount) return;
            _notificationCount = value;
            Update();
        }
    }

    public void Initialize()
    {
        foreach (var dot in _notificationDotsToListenTo) AddNotificationDotToListenTo(dot);
        Update();
    }

    public void AddNotificationDotToListenTo(NotificationDotController? notificationDot)
    {
        if (!IsThere(notificationDot) || notificationDotsToListenTo.Contains(notificationDot!)) return;
        notificationDotsToListenTo.Add(notificationDot!);
        notificationDot!.OnNotificationCountChanged.Subscribe(this, OnChildChanged);
        Update();
    }

    public void RemoveNotificationDotToListenTo(NotificationDotController? notificationDot)
    {
        if (!IsThere(notificationDot) || !notificationDotsToListenTo.Remove(notificationDot!)) return;
        notificationDot!.OnNotificationCountChanged.Unsubscribe(OnChildChanged);
        Update();
    }

    public void ClearNotificationDotToListenTo()
    {
        foreach (var dot in notificationDotsToListenTo) dot.OnNotificationCountChanged.Unsubscribe(OnChildChanged);
        notificationDotsToListenTo.Clear();
        Update();
    }

    public IReadOnlyList<NotificationDotController> GetNotificationDotToListenTo() => notificationDotsToListenTo;

    public int ComputeTotalNotificationCount()
    {
        notificationDotsToListenTo.RemoveAll(static dot => dot is not { isActive: true } || !dot.Alive());
        var below = notificationDotsToListenTo.Sum(static dot => dot.totalNotificationCount);
        return notificationCount + (useSum ? below : Math.Sign(below));
    }

    public bool ComputeChildNotificationFree()
    {
        ComputeTotalNotificationCount();
        return notificationDotsToListenTo.Exists(static dot => dot._isFree);
    }

    protected override void OnFrame() => sinceChange += Clock.Delta;

    /// <summary>Draws the badge, unless it would show a 0: its node is visible until <c>Update</c> has run for the first time.</summary>
    protected override void Paint(Painter paint, Rect area)
    {
        if (totalNotificationCount > 0) CornerBadge.DrawBadge(paint, area.Centre, notificationText, sinceChange);
    }

    /// <summary>Updates the badge's number. Badges that add it up are notified last, because they read the new number.</summary>
    void Update()
    {
        var before = totalNotificationCount;
        totalNotificationCount = ComputeTotalNotificationCount();
        notificationText = showCount ? $"{totalNotificationCount}" : "!";
        Node.Active = totalNotificationCount > 0;
        if (totalNotificationCount != before) sinceChange = 0;
        OnNotificationCountChanged.Raise(this);
    }

    void OnChildChanged(NotificationDotController child) => Update();

    bool IsThere(NotificationDotController? dot)
    {
        if (dot.Alive()) return true;
        Log.Warn("A child notification of is null", Node);
        return false;
    }
}
