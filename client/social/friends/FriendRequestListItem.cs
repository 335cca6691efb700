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
    private readonly JuicyButton _no = new() { Caption = "No", Icon = Icon.Ban, Style = ButtonStyle.Second };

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
        var node = Build(user, "was your mate", "Add friend", width, out var row);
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
        else if (_friend != null) MainThread.Forget(Answer(SocialManager.Instance!.Friends.AcceptFriendRequest(_friend.User.Id)), "Accepting a friend");
    }

    public void Refuse()
    {
        if (_friend != null) MainThread.Forget(Answer(SocialManager.Instance!.Friends.RejectFriendRequest(_friend)), "Rejecting a friend");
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

    /// <summary>Removes the row once the server has taken the player's answer. Until then its buttons can't be pressed: a second press could come just after the
    /// row has gone, and would answer the next player.</summary>
    private async Task Answer(Task<bool> answer)
    {
        SetAnswerable(false);
        var isTaken = await answer;
        if (!this.Alive()) return;
        if (isTaken) Node.Destroy();
        else SetAnswerable(true);
    }

    private void SetAnswerable(bool can)
    {
        _yes.SetState(can);
        _no.SetState(can);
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
        row._no.Clicked.Add(row.Refuse);
        return new(user.DisplayName, At.Size(width, Height))
        {
            new Plate(PlateStyle.Field), row,
            new UiRect("Name", At.Full(20, 6, 20, 106)) { row._username }, new UiRect("About", At.Full(20, 36, 20, 80)) { about },
            new UiRect("Yes", At.BottomLeft(20 + half / 2, 42, half, 60)) { row._yes },
            new UiRect("No", At.BottomRight(-20 - half / 2, 42, half, 60)) { row._no },
        };
    }
}
