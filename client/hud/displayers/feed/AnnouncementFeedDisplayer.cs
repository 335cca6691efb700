using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>An entry of a feed: it pops in, stays to be read, and shrinks away.</summary>
public abstract class AnnouncementFeedDisplayer : Component
{
    private const float Seconds = 3;

    private AnnouncementFeedUI _parent = null!;

    public AudioSource AudioSource { get; } = new();
    protected UiRect ParentAnimation { get; } = new("Face", At.Full());

    public virtual void DisplayAnnouncement(string[]? listText, AnnouncementFeedUI parent)
    {
        _parent = parent;
        ParentAnimation.Scale(1, parent.TimeEffect).Ease(parent.EaseStart).From(Vector3.Zero);
        Invoke(Hide, Seconds);
        AudioSource.Play();
    }

    /// <summary>Builds the entry. It grows out of the edge of the screen at which its feed stands.</summary>
    protected void Dress(Vector2 edge, Vector2 size, Action<Painter, Rect> paint)
    {
        var rect = new UiRect("Entry", At.On(edge, 0, 0, size.X, size.Y)) { this, AudioSource, ParentAnimation };
        rect.Pivot = ParentAnimation.Pivot = edge;
        ParentAnimation.Add(HudParts.Drawing(paint));
    }

    private void Hide() => Node.Scale(0, _parent.TimeEffect).Ease(_parent.EaseEnd).OnComplete(() =>
    {
        _parent.RemoveFeed(this);
        Node.Destroy();
    });
}

/// <summary>An entry with news of the raid: what has happened, and sometimes where.</summary>
public sealed class AnnouncementFeedInfo : AnnouncementFeedDisplayer
{
    private const float Left = 70, Right = 10;

    public Text TextInfo { get; } = new() { Style = Theme.Caption, Align = Corner.Left, HitTarget = false };
    public Text ContextInfo { get; } = new() { Style = Theme.Caption, Align = Corner.Left, HitTarget = false, Wraps = false };

    /// <summary>The entry's icon. A pin may take it over: the icon then flies from the feed to the pin.</summary>
    public UiRect Icon { get; } = new("Icon",
        At.Left(Announcement.BadgeInset + Announcement.BadgeSize / 2, 0, Announcement.BadgeSize, Announcement.BadgeSize));

    /// <summary><c>text</c>: what the entry says if <c>DisplayAnnouncement</c> gets no text.</summary>
    public static AnnouncementFeedInfo Build(int icon, Color color, string text = "")
    {
        var entry = new AnnouncementFeedInfo();
        entry.Dress(Corner.Left, new(Announcement.Width, Announcement.Height), static (paint, area) => paint.Glass(area));
        entry.Icon.Add(HudParts.Drawing((paint, area) => Announcement.DrawBadge(paint, area, icon, color)));
        entry.ParentAnimation.Add(entry.Icon);
        entry.ParentAnimation.Add(new UiRect("Text", At.Full(Left, 0, Right, 0)) { entry.TextInfo });
        entry.ParentAnimation.Add(new UiRect("Context", At.Full(Left, 26, Right, 0)) { entry.ContextInfo });
        entry.TextInfo.Value = text;
        entry.TextInfo.Color = color.Lighter(.25f);
        entry.AudioSource.Clip = new("ui.toast");
        return entry;
    }

    public override void DisplayAnnouncement(string[]? listText, AnnouncementFeedUI parent)
    {
        if (listText is [var text, ..]) TextInfo.Value = TextMeasure.CutWords(TextInfo.Style, text, Announcement.Width - Left - Right);
        if (listText is [_, { Length: > 0 } context, ..])
        {
            ContextInfo.Value = context;
            TextInfo.Rectangle.Place(At.Full(Left, 0, Right, 26));
        }
        base.DisplayAnnouncement(listText, parent);
    }
}

/// <summary>An entry of the kill feed: the killer and the victim.</summary>
public sealed class AnnouncementFeedKilled : AnnouncementFeedDisplayer
{
    private bool _isOwn;

    public string KillerText { get; private set; } = "";
    public string KilledText { get; private set; } = "";

    public static AnnouncementFeedKilled Build()
    {
        var entry = new AnnouncementFeedKilled();
        entry.Dress(Corner.Right, new(340, KillFeedRow.Height), entry.Paint);
        return entry;
    }

    public override void DisplayAnnouncement(string[]? listText, AnnouncementFeedUI parent)
    {
        if (listText is not [var killer, var killed, ..])
        {
            Log.Error("AnnouncementFeedKilled: DisplayAnnouncement: listText.Length < 2");
            return;
        }
        KillerText = killer;
        KilledText = killed;
        _isOwn = killer == GameManager.Instance?.GetName(Q.Me);
        base.DisplayAnnouncement(listText, parent);
    }

    private void Paint(Painter paint, Rect area) => KillFeedRow.Draw(paint, new(area.Right, area.Y), KillerText, Icon.Gun, KilledText, _isOwn);
}
