/*
 * Builds the button that opens the social screen, with a count of waiting requests at its corner
 * and the number of friends online below it. OnFrame polls SocialManager once that is initialized,
 * and PaintOnline draws the text which OnFrame has prepared.
 */
using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;
using Draskel.Online;

namespace Draskel.Client;

/// <summary>Opens the friends' screen, and shows how many friends are online and how many requests wait.</summary>
public sealed class FriendsButton : Component
{
    private readonly NotificationDotController _requests = new();
    private IReadOnlyList<FriendEntry>? _counted;
    private string _online = "";

    public static UiRect Build(At at)
    {
        var friends = new FriendsButton();
        var button = new UiRect("Friends", at)
        {
            friends,
            new JuicyButton { Icon = Icon.Users, Style = ButtonStyle.Tool, Clicked = { static () => UIManager.Instance!.ShowPopup<SocialScreen>() } },
            new UiRect("Online", At.Bottom(0, -26, 140, 34)) { HudParts.Drawing(friends.PaintOnline) },
            new UiRect("Requests", At.TopRight(-8, -4, 40, 40)) { friends._requests },
        };
        friends._requests.Initialize();
        return button;
    }

    protected override void OnFrame()
    {
        if (SocialManager.Instance is not { IsInitialized: true } social) return;
        _requests.NotificationCount = social.Friends.PendingFriendRequests.Count;
        // The text is made anew only when the list is another object. This relies on a change
        // replacing the list instead of editing it.
        if (social.Friends.Friends == _counted) return;
        _counted = social.Friends.Friends;
        // Three friends online give "3 Online"; none gives an empty text, for which PaintOnline
        // draws no plate at all.
        _online = social.Friends.OnlineFriends.Count is > 0 and var count ? $"{count} Online" : "";
    }

    private void PaintOnline(Painter paint, Rect area)
    {
        if (_online.Length == 0) return;
        paint.Glass(area, area.Height / 2);
        paint.Disc(new(area.X + 22, area.Centre.Y), 7, Theme.Good);
        paint.Text(Theme.Caption, _online, area.Centre + new Vector2(10, 0), Theme.Text, Align.Centre);
    }
}
