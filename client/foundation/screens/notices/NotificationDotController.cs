using Draskel.Engine.Drawing;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>A badge that counts what is new behind a button. If the button leads to other buttons with badges, its badge can add their numbers to its own. A
/// badge is hidden while there is nothing new.</summary>
public sealed class NotificationDotController : Graphic
{
    private readonly List<NotificationDotController> _notificationDotsToListenTo = [];
    private int _notificationCount;
    private float _sinceChange = 1;

    public NotificationDotController() => HitTarget = false;

    public Notice<NotificationDotController> OnNotificationCountChanged { get; } = new();

    /// <summary>False: the badge's own count is 0, and badges that add it up leave it out.</summary>
    public bool IsActive { get; set; } = true;

    /// <summary>False: "!" instead of a number.</summary>
    public bool ShowCount { get; init; } = true;

    /// <summary>False: all badges that this one adds up count as one together, whatever their numbers are.</summary>
    public bool UseSum { get; init; } = true;
    public bool IsFree { get; init; }
    public IReadOnlyList<NotificationDotController> NotificationDotsToListenTo { get; init; } = [];

    /// <summary>The badge's own count, together with those of the badges that it adds up (see <c>UseSum</c>). 0: the badge is hidden.</summary>
    public int TotalNotificationCount { get; private set; }

    /// <summary>The words on the badge.</summary>
    public string NotificationText { get; private set; } = "";

    /// <summary>The badge's own count, without those of the badges that it adds up.</summary>
    public int NotificationCount
    {
        get => IsActive ? _notificationCount : 0;
        set
        {
            if (value == _notificationCount) return;
            _notificationCount = value;
            Update();
        }
    }

    public void Initialize()
    {
        foreach (var dot in NotificationDotsToListenTo) AddNotificationDotToListenTo(dot);
        Update();
    }

    public void AddNotificationDotToListenTo(NotificationDotController? notificationDot)
    {
        if (!IsThere(notificationDot) || _notificationDotsToListenTo.Contains(notificationDot!)) return;
        _notificationDotsToListenTo.Add(notificationDot!);
        notificationDot!.OnNotificationCountChanged.Subscribe(this, OnChildChanged);
        Update();
    }

    public void RemoveNotificationDotToListenTo(NotificationDotController? notificationDot)
    {
        if (!IsThere(notificationDot) || !_notificationDotsToListenTo.Remove(notificationDot!)) return;
        notificationDot!.OnNotificationCountChanged.Unsubscribe(OnChildChanged);
        Update();
    }

    public void ClearNotificationDotToListenTo()
    {
        foreach (var dot in _notificationDotsToListenTo) dot.OnNotificationCountChanged.Unsubscribe(OnChildChanged);
        _notificationDotsToListenTo.Clear();
        Update();
    }

    public IReadOnlyList<NotificationDotController> GetNotificationDotToListenTo() => _notificationDotsToListenTo;

    public int ComputeTotalNotificationCount()
    {
        _notificationDotsToListenTo.RemoveAll(static dot => dot is not { IsActive: true } || !dot.Alive());
        var below = _notificationDotsToListenTo.Sum(static dot => dot.TotalNotificationCount);
        return NotificationCount + (UseSum ? below : Math.Sign(below));
    }

    public bool ComputeChildNotificationFree()
    {
        ComputeTotalNotificationCount();
        return _notificationDotsToListenTo.Exists(static dot => dot.IsFree);
    }

    protected override void OnFrame() => _sinceChange += Clock.Delta;

    /// <summary>Draws the badge, unless it would show a 0: its node is visible until <c>Update</c> has run for the first time.</summary>
    protected override void Paint(Painter paint, Rect area)
    {
        if (TotalNotificationCount > 0) CornerBadge.DrawBadge(paint, area.Centre, NotificationText, _sinceChange);
    }

    /// <summary>Updates the badge's number. Badges that add it up are notified last, because they read the new number.</summary>
    private void Update()
    {
        var before = TotalNotificationCount;
        TotalNotificationCount = ComputeTotalNotificationCount();
        NotificationText = ShowCount ? $"{TotalNotificationCount}" : "!";
        Node.Active = TotalNotificationCount > 0;
        if (TotalNotificationCount != before) _sinceChange = 0;
        OnNotificationCountChanged.Raise(this);
    }

    private void OnChildChanged(NotificationDotController child) => Update();

    private bool IsThere(NotificationDotController? dot)
    {
        if (dot.Alive()) return true;
        Log.Warn("A child notification of is null", Node);
        return false;
    }
}
