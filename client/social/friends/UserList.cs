using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;

namespace Draskel.Client;

/// <summary>A list of players, which is read again whenever it is shown, and when friendships change.</summary>
public abstract class UserList : Component
{
    private const float Gap = 8;

    private int _lastReading;
    private bool _isRead;

    public UiRect ContentTransform { get; } = new("Rows", At.Size(0, 0)) { new Row { Vertical = true, Spacing = Gap }, new Fitter() };
    public required float Width { get; init; }

    /// <summary>The text of an empty list.</summary>
    public required string Nobody { get; init; }

    private Text _empty = null!;

    /// <summary>Builds the node with the scrolling list in it.</summary>
    public UiRect Build(string name, At at)
    {
        _empty = new Text { Value = Nobody, Style = Theme.Body, Color = Theme.Muted.Lighter(.2f), HitTarget = false };
        ContentTransform.SizeDelta = new(Width, 0);
        return new(name, at)
        {
            this, new UiRect("Nobody", At.Full(24)) { _empty }, new UiRect("List", At.Full()) { new ScrollArea(), ContentTransform },
        };
    }

    /// <summary>Null: the rows can't be read, and the old ones stay.</summary>
    protected abstract Task<IEnumerable<UiRect>?> ReadRows();

    protected override void OnEnabled()
    {
        SocialManager.Notices.OnFriendshipsChanged.Subscribe(UntilDisabled, Repaint);
        Repaint();
    }

    protected override void OnFrame() => _empty.Node.Active = _isRead && ContentTransform.Children.Count == 0;

    private void Repaint() => MainThread.Forget(RepaintAsync(), $"Reading \"{Node.Name}\"");

    private async Task RepaintAsync()
    {
        var reading = ++_lastReading;
        var rows = await ReadRows();

        // If another reading has begun since then, it has the newer rows.
        if (rows == null || reading != _lastReading || !this.Alive()) return;
        _isRead = true;
        ContentTransform.DestroyChildren();
        foreach (var row in rows) ContentTransform.Add(row);
    }
}

/// <summary>Friends who are online come first.</summary>
public sealed class FriendListView : UserList
{
    protected override async Task<IEnumerable<UiRect>?> ReadRows() => (await SocialManager.Instance!.Friends.GetFriendList())
        ?.OrderByDescending(static friend => friend.User.Online).ThenBy(static friend => friend.User.DisplayName, StringComparer.OrdinalIgnoreCase)
        .Select(friend => FriendListItem.Build(friend, Width));
}

public sealed class FriendInvitesListView : UserList
{
    protected override async Task<IEnumerable<UiRect>?> ReadRows() =>
        (await SocialManager.Instance!.Friends.GetFriendRequests())?.Select(request => FriendRequestListItem.Build(request, Width));
}

/// <summary>Players who were in the player's squad, or his mates in a raid, and who aren't friends yet.</summary>
public sealed class RecentUsersList : UserList
{
    protected override async Task<IEnumerable<UiRect>?> ReadRows()
    {
        var social = SocialManager.Instance!;
        var met = social.Friends.RecentPlayers.Select(static user => user.Id);
        var friends = social.Friends.Friends.Select(static friend => friend.User.Id);
        string[] strangers = [.. met.Except(friends)];

        // Their current names are read, since requests are sent by name.
        return strangers.Length > 0 ? (await social.GetUsers(strangers)).Select(user => FriendRequestListItem.Build(user, Width)) : [];
    }
}
