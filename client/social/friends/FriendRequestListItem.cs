using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;
using Draskel.Online;

namespace Draskel.Client;

/// <summary>The row of a player who could become a friend: he has asked, or has been in the player's squad or team.</summary>
public sealed class FriendRequestListItem : Component
{
    private const float Height = 140;

    private readonly Text _username = new() { Style = Theme.Body, Align = Corner.Left, Wraps = false, HitTarget = false };
    private readonly JuicyButton _yes = new() { Icon = Icon.Check, Style = ButtonStyle.Own };

    private FriendEntry? _friend;
    private User? _user;

    public static UiRect Build(FriendEntry friend, float width)
    {
        var node = Build(friend.User, "wants to be your friend", "Accept", width, out var row);
        row.SetFriend(friend);
        return node;
    }

    public static UiRect Build(User user, float width)
    {
        var node = Build(user, "was in your squad", "Add friend", width, out var row);
        row.SetUser(user);
        return node;
    }

    public void SetFriend(FriendEntry friend)
    {
        _friend = friend;
        _username.Value = friend.User.DisplayName;
    }

    public void SetUser(User user)
    {
        _user = user;
        _username.Value = user.DisplayName;
        ShowRequest(SocialManager.Instance!.Friends.HasAsked(user.Id));
    }

    public void Validate()
    {
        if (_user != null) MainThread.Forget(SendFriendRequest(_user), "Asking for friendship");
        else if (_friend != null) MainThread.Forget(AcceptFriendRequest(_friend), "Accepting a friend");
    }

    public void Refuse()
    {
        if (_friend != null) MainThread.Forget(RejectFriendRequest(_friend), "Rejecting a friend");
        else if (_user != null)
        {
            Node.Destroy();
            SocialManager.Instance!.Friends.ForgetMet(_user.Id);
        }
    }

    /// <summary>If the request can't be sent, the player is shown why, and may try again.</summary>
    private async Task SendFriendRequest(User user)
    {
        _yes.SetState(false);
        var isSent = await SocialManager.Instance!.Friends.TryAddFriend(user.Username);
        if (!this.Alive()) return;

        // If that user had asked the player before, they are friends now.
        if (SocialManager.Instance.Friends.Friends.Any(friend => friend.User.Id == user.Id)) Node.Destroy();
        else ShowRequest(isSent);
    }

    private void ShowRequest(bool isSent)
    {
        _yes.SetState(!isSent);
        _yes.SetText(isSent ? "Request sent" : "Add friend");
    }

    private async Task AcceptFriendRequest(FriendEntry friend)
    {
        if (await SocialManager.Instance!.Friends.AcceptFriendRequest(friend.User.Id) && this.Alive()) Node.Destroy();
    }

    private async Task RejectFriendRequest(FriendEntry friend)
    {
        if (!await SocialManager.Instance!.Friends.RejectFriendRequest(friend)) return;
        if (this.Alive()) Node.Destroy();
        await SocialManager.Instance!.Friends.UpdateRequests();
    }

    private static UiRect Build(User user, string what, string caption, float width, out FriendRequestListItem row)
    {
        row = new();
        var half = (width - 52) / 2;
        var about = new Text
        {
            Value = what, Style = Theme.Caption, Color = Theme.Muted.Lighter(.2f), Align = Corner.Left, HitTarget = false,
        };
        row._yes.Caption = caption;
        row._yes.Clicked.Add(row.Validate);
        return new(user.DisplayName, At.Size(width, Height))
        {
            new Plate(PlateStyle.Field), row,
            new UiRect("Name", At.Full(20, 6, 20, 106)) { row._username }, new UiRect("About", At.Full(20, 36, 20, 80)) { about },
            new UiRect("Yes", At.BottomLeft(20 + half / 2, 42, half, 60)) { row._yes },
            new UiRect("No", At.BottomRight(-20 - half / 2, 42, half, 60))
            {
                new JuicyButton { Caption = "No", Icon = Icon.Ban, Style = ButtonStyle.Second, Clicked = { row.Refuse } },
            },
        };
    }
}
