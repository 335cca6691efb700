using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

// A ribbon across the upper middle, for the most important news of the raid, and a card at the right edge, for what the local player may do.
public sealed partial class AnnouncementDisplayer
{
    /// <summary>How far the ribbon's message reaches below the ribbon.</summary>
    public const float SecondLine = 50;
    private const float BigSeconds = .5f, BigReadingSeconds = 2, NotificationSeconds = .5f, NotificationReadingSeconds = 4;

    /// <summary>The ribbon's width from tip to tip while it swells, before it settles.</summary>
    private const float Swollen = 1.1f * (EventBanner.Width + EventBanner.Lean);

    /// <summary>How far the card's middle is from the screen's right edge, while it is visible and while it is hidden beyond that edge.</summary>
    private const float Inside = -20 - Announcement.Width / 2, Outside = 1.1f * Announcement.Width;

    private readonly Text _bigAnnouncementMessage = HudParts.Label(Theme.Body);
    private Ribbon _big = new("", "", Icon.Bell, ButtonStyle.Own, null);

    /// <summary>Ribbons that wait until the player has read the ones before them.</summary>
    private readonly Queue<Ribbon> _unread = [];
    private (string Title, string Message) _notification = ("", "");
    private Sequence? _bigAnnouncementSequence, _notificationSequence;

    public UiRect BigAnnouncementRect { get; } = new UiRect("Call-out", At.Top(0, -256, Swollen, EventBanner.Height)).Inactive();

    public UiRect NotificationRect { get; } =
        new UiRect("Notification", At.TopRight(Outside, -462, Announcement.Width, Announcement.Height)).Inactive();

    /// <summary>Whether the ribbon is visible.</summary>
    public bool IsCallingOut => BigAnnouncementRect.Active;

    /// <summary>The ribbon's title. Empty: it isn't visible.</summary>
    public string Headline => IsCallingOut ? _big.Title : "";

    /// <summary>The card's title. Empty: it isn't visible.</summary>
    public string Notification => NotificationRect.Active ? _notification.Title : "";

    /// <summary>Shows a ribbon in place of the last one. If a menu keeps the player from reading the last one, the new one waits. <c>style</c>: null for the
    /// colour of the player's own team. <c>isTrue</c>: whether the news is still worth reading. Null: always.</summary>
    public void ShowBigAnnouncement(string title, string message, int icon = Icon.Bell, ButtonStyle? style = null, Func<bool>? isTrue = null)
    {
        var ribbon = new Ribbon(title, message, icon, style ?? ButtonStyle.Own, isTrue);
        if (IsCallingOut && (IsReaderAway || _unread.Count > 0)) _unread.Enqueue(ribbon);
        else Show(ribbon);
    }

    private void Show(Ribbon ribbon)
    {
        _big = ribbon;
        _bigAnnouncementMessage.Value = ribbon.Message;
        _bigAnnouncementSequence?.Kill();
        BigAnnouncementRect.Active = true;
        _bigAnnouncementSequence = Tweens.Sequence()
            .Append(BigAnnouncementRect.Scale(1, BigSeconds).Ease(Ease.OutBack).From(Vector3.Zero))
            .Interval(BigReadingSeconds)
            .Append(BigAnnouncementRect.Scale(0, BigSeconds).Ease(Ease.InBack))
            .Callback(ShowNext);
    }

    private void ShowNext()
    {
        BigAnnouncementRect.Active = false;
        while (!IsCallingOut && _unread.TryDequeue(out var ribbon))
            if (ribbon.IsTrue?.Invoke() != false) Show(ribbon);
    }

    public void ShowNotification(string title, string message)
    {
        _notification = (title, message);
        _notificationSequence?.Kill();
        var (inside, outside) = (NotificationRect.Anchored with { X = Inside }, NotificationRect.Anchored with { X = Outside });
        NotificationRect.Active = true;
        NotificationRect.Anchored = outside;
        _notificationSequence = Tweens.Sequence()
            .Append(NotificationRect.Anchored(inside, NotificationSeconds).Ease(Ease.InOutSine))
            .Interval(NotificationReadingSeconds)
            .Append(NotificationRect.Anchored(outside, NotificationSeconds).Ease(Ease.InOutSine))
            .Callback(() => NotificationRect.Active = false);
    }

    private static bool IsReaderAway => UIManager.Instance is { IsMenuOpen: true };

    /// <summary>Stops the ribbon while the player looks at a menu, and drops it afterwards if its news is no longer true.</summary>
    private void WaitForReader()
    {
        if (IsReaderAway) _bigAnnouncementSequence?.Pause();
        else if (IsCallingOut && _big.IsTrue?.Invoke() == false)
        {
            _bigAnnouncementSequence?.Kill();
            ShowNext();
        }
        else _bigAnnouncementSequence?.Play();
    }

    private void FillPanels()
    {
        BigAnnouncementRect.Add(HudParts.Drawing((paint, area) =>
            EventBanner.Draw(paint, area.Centre, _big.Icon, _big.Title, _big.Style, MotionTimes.CallOut)));
        BigAnnouncementRect.Add(HudParts.Pill("Message", At.Bottom(0, 20 - SecondLine, 100, 40), _bigAnnouncementMessage, Corner.Middle));
        NotificationRect.Add(HudParts.Drawing((paint, area) =>
            Announcement.DrawCard(paint, new(area.X, area.Y), Icon.Info, Theme.Accent, _notification.Title, _notification.Message)));
    }

    private sealed record Ribbon(string Title, string Message, int Icon, ButtonStyle Style, Func<bool>? IsTrue);
}
