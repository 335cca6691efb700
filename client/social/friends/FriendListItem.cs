/*
 * Shows one friend in a list and lets the player invite or remove him. Build lays out the row,
 * wires both buttons and hands the entry to SetUser, which stores it and repaints. While the row
 * is enabled, notices about friends and the squad keep it current, filtered by the friend's id
 * where they concern one user. SetUser must have run before the row is enabled or pressed, because
 * the other methods read the stored entry.
 */
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;
using Draskel.Online;

namespace Draskel.Client;

/// <summary>A friend's row: whether he is online, with buttons to invite and remove him.</summary>
public sealed class FriendListItem : Component
{
    /// <summary>
    /// Name is the left edge of the texts. Invites and Removes are the room kept free on the right:
    /// the invite button is centred at 154 and 164 wide, so it starts 154 + 82 = 236 from the edge,
    /// and the remove button starts 40 + 26 = 66 from it.
    /// </summary>
    private const float Height = 100, SecondsSent = 3, Name = 106, Invites = 236, Removes = 66;

    private readonly Text _username = new() { Style = Theme.Label, Align = Corner.Left, Wraps = false, HitTarget = false };
    private readonly Text _onlineStatus = new() { Style = Theme.Caption, Align = Corner.Left, Wraps = false, HitTarget = false };
    private readonly JuicyButton _inviteButton = new() { Style = ButtonStyle.Second, Caption = "Invite" };
    private readonly JuicyButton _removeButton = new() { Style = ButtonStyle.Tool, Icon = Icon.Trash };

    private FriendEntry _friend = null!;
    /// <summary>
    /// The avatar's drawing callback reads this on each paint, so Repaint only has to set it.
    /// </summary>
    private bool _isOnline;

    public string FriendId => _friend.User.Id;

    public static UiRect Build(FriendEntry friend, float width)
    {
        var row = new FriendListItem();
        var node = new UiRect(friend.User.DisplayName, At.Size(width, Height))
        {
            new Plate(PlateStyle.Field), row,
            new UiRect("Face", At.Left(54, 0, 80, 80)) { HudParts.Drawing((paint, area) => PlayerAvatar.Draw(paint, area.Centre, row._isOnline)) },
            new UiRect("Name", At.Full(Name, 14, Removes, 46)) { row._username },
            new UiRect("Status", At.Full(Name, 50, Invites, 14)) { row._onlineStatus },
            new UiRect("Invite", At.Right(-154, 0, 164, 60)) { row._inviteButton },
            new UiRect("Remove", At.Right(-40, 0, 52, 60)) { row._removeButton },
        };
        row._inviteButton.Clicked.Add(row.InviteToSquad);
        row._removeButton.Clicked.Add(row.RemoveFriend);
        // Comes after the node is built, since ShowInvite reads the row's size and the invite
        // button's node.
        row.SetUser(friend);
        return node;
    }

    public void SetUser(FriendEntry friend)
    {
        _friend = friend;
        Repaint(friend.User.Online);
    }

    public void Repaint(bool online)
    {
        _isOnline = online;
        // The raid status is looked up only for a friend who is online, so an offline one shows
        // "Offline" whatever his last status was.
        var isInRaid = online && SocialManager.Instance!.Friends.StatusOf(FriendId) == SocialManager.PlayerStatusCode.InRaid;
        _onlineStatus.Value = !online ? "Offline" : isInRaid ? "In Raid" : "Online";
        _onlineStatus.Color = !online ? Theme.Danger : isInRaid ? Theme.Gold : Theme.Good;
        ShowInvite();
    }

    /// <summary>
    /// Blocks the button before the request starts. It returns after SecondsSent, or sooner if
    /// Invite fails.
    /// </summary>
    public void InviteToSquad()
    {
        _inviteButton.SetState(false);
        _inviteButton.SetText("Invite Sent!");
        Invoke(OfferInvite, SecondsSent);
        MainThread.Forget(Invite(), "Inviting a friend");
    }

    public void RemoveFriend() => DialogScreen.Show(DialogScreen.DialogType.Warning, "Remove Friend",
        $"Are you sure you want to remove {_friend.User.DisplayName} from your friends list?",
        () => MainThread.Forget(Remove(), "Removing a friend"), static () => { }, "Yes", "No", okCosts: true);

    protected override void OnEnabled()
    {
        SocialManager.Notices.OnFriendOnline.Subscribe(UntilDisabled, other => Show(other, online: true));
        SocialManager.Notices.OnFriendOffline.Subscribe(UntilDisabled, other => Show(other, online: false));
        SocialManager.Notices.OnUserStatusChanged.Subscribe(UntilDisabled, ShowStatus);
        SocialManager.Notices.OnSquadChanged.Subscribe(UntilDisabled, ShowInvite);

        // The row may have missed changes while its page was closed.
        SetUser(Known);
    }

    /// <summary>
    /// Falls back to the stored entry when the friend is no longer in the list, so the row can
    /// still be painted.
    /// </summary>
    private FriendEntry Known => SocialManager.Instance!.Friends.Friends.FirstOrDefault(known => known.User.Id == FriendId) ?? _friend;

    private async Task Invite()
    {
        // If the invitation has failed, the player was shown why, and may try again.
        if (!await SocialManager.Instance!.Invitations.Invite(FriendId) && this.Alive()) OfferInvite();
    }

    private void OfferInvite()
    {
        // Stops a pending timer. Otherwise, after a failure at 1 second and a new press at 2, the
        // first timer would free the button at 3, only one second into the new wait.
        CancelInvoke(OfferInvite);
        _inviteButton.SetState(true);
        _inviteButton.SetText("Invite");
    }

    private async Task Remove()
    {
        // The row may have been destroyed during the wait, hence the check before its node is
        // touched.
        if (await SocialManager.Instance!.Friends.RemoveFriend(_friend) && this.Alive()) Node.Destroy();
    }

    /// <summary>Hides the button if the friend is in the squad already, and gives its room to his name.</summary>
    private void ShowInvite()
    {
        var canInvite = _inviteButton.Node.Active = SocialManager.Instance?.Squad.GetSquadMember(FriendId) == null;
        // The text's own area reaches to the remove button, so this cut is what keeps the name off
        // the invite button. In a row 500 wide, the name gets 500 - 106 - 236 = 158, or 328 once
        // that button is hidden.
        _username.Value = TextMeasure.Cut(Theme.Label, _friend.User.DisplayName, ((UiRect)Node).Size.X - Name - (canInvite ? Invites : Removes));
    }

    private void ShowStatus(string userId, SocialManager.PlayerStatusCode status)
    {
        if (userId != FriendId) return;
        // Takes the newest entry, but keeps the online flag; Repaint looks up the raid status
        // itself.
        _friend = Known;
        Repaint(_isOnline);
    }

    private void Show(FriendEntry other, bool online)
    {
        if (other.User.Id == FriendId) Repaint(online);
    }
}
