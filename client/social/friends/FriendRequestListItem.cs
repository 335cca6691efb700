using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;
using Draskel.Online;

namespace Draskel.Client;

/// <summary>The row of a player who could become a friend: he has asked, or has been in the player's squad or team.</summary>
public sealed class FriendRequestListItem : Component
{
    const float Height = 140;

    readonly Text username = new() { Style = Theme.Body, Align = Corner.Left, Wraps = false, HitTarget = false };
    readonly JuicyButton yes = new() { Icon = Icon.Check, Style = ButtonStyle.Own };

    FriendEntry? friend;
    User? user;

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
        this.friend = friend;
        username.Value = friend.User.DisplayName;
    }

    public void SetUser(User user)
    {
        this.user = user;
        username.Value = user.DisplayName;
        ShowRequest(SocialManager.Instance!.Friends.HasAsked(user.Id));
    }

    public void Validate()
    {
        if (user != null) MainThread.Forget(SendFriendRequest(user), "Asking for friendship");
        else if (friend != null) MainThread.Forget(AcceptFriendRequest(friend), "Accepting a friend");
    }

    public void Refuse()
    {
        if (friend != null) MainThread.Forget(RejectFriendRequest(friend), "Rejecting a friend");
        else if (user != null)
        {
            Node.Destroy();
            SocialManager.Instance!.Friends.ForgetMet(user.Id);
        }
    }

    /// <summary>If the request can't be sent, the player is shown why, and may try again.</summary>
    async Task SendFriendRequest(User user)
    {
        yes.SetState(false);
        var isSent = await SocialManager.Instance!.Friends.TryAddFriend(user.Username);
        if (!this.Alive()) return;

        // If that user had asked the player before, they are friends now.
        if (SocialManager.Instance.Friends.Friends.Any(friend => friend.User.Id == user.Id)) Node.Destroy();
        else ShowRequest(isSent);
    }

    void ShowRequest(bool isSent)
    {
        yes.SetState(!isSent);
        yes.SetText(isSent ? "Request sent" : "Add friend");
    }

    async Task AcceptFriendRequest(FriendEntry friend)
    {
        if (await SocialManager.Instance!.Friends.AcceptFriendRequest(friend.User.Id) && this.Alive()) Node.Destroy();
    }

    async Task RejectFriendRequest(FriendEntry friend)
    {
        if (!await SocialManager.Instance!.Friends.RejectFriendRequest(friend)) return;
        if (this.Alive()) Node.Destroy();
        await SocialManager.Instance!.Friends.UpdateRequests();
    }

    static UiRect Build(User user, string what, string caption, float width, out FriendRequestListItem row)
    {
        row = new();
        var half = (width - 52) / 2;
        var about = new Text
        {
            Value = what, Style = Theme.Caption, Color = Theme.Muted.Lighter(.2f), Align = Corner.Left, HitTarget = false,
        };
        row.yes.Caption = caption;
        row.yes.Clicked.Add(row.Validate);
        return new(user.DisplayName, At.Size(width, Height))
        {
            new Plate(Ground.Field), row,
            new UiRect("Name", At.Full(20, 6, 20, 106)) { row.username }, new UiRect("About", At.Full(20, 36, 20, 80)) { about },
            new UiRect("Yes", At.BottomLeft(20 + half / 2, 42, half, 60)) { row.yes },
            new UiRect("No", At.BottomRight(-20 - half / 2, 42, half, 60))
            {
                new JuicyButton { Caption = "No", Icon = Icon.Ban, Style = ButtonStyle.Second, Clicked = { row.Refuse } },
            },
        };
    }
}
