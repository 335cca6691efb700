using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;
using Draskel.Online;

namespace Draskel.Client;

/// <summary>A friend's row: whether he is online, with buttons to invite and remove him.</summary>
public sealed class FriendListItem : Component
{
    const float Height = 100, SecondsSent = 3, Name = 106, Invites = 236, Removes = 66;

    readonly Text username = new() { Style = Theme.Label, Align = Corner.Left, Wraps = false, HitTarget = false };
    readonly Text onlineStatus = new() { Style = Theme.Caption, Align = Corner.Left, Wraps = false, HitTarget = false };
    readonly JuicyButton inviteButton = new() { Style = ButtonStyle.Second, Caption = "Invite" };
    readonly JuicyButton removeButton = new() { Style = ButtonStyle.Tool, Icon = Icon.Trash };

    FriendEntry friend = null!;
    bool isOnline;

    public string FriendId => friend.User.Id;

    public static UiRect Build(FriendEntry friend, float width)
    {
        var row = new FriendListItem();
        var node = new UiRect(friend.User.DisplayName, At.Size(width, Height))
        {
            new Plate(Ground.Field), row,
            new UiRect("Face", At.Left(54, 0, 80, 80)) { HudParts.Drawing((paint, area) => PlayerAvatar.Draw(paint, area.Centre, row.isOnline)) },
            new UiRect("Name", At.Full(Name, 14, Removes, 46)) { row.username },
            new UiRect("Status", At.Full(Name, 50, Invites, 14)) { row.onlineStatus },
            new UiRect("Invite", At.Right(-154, 0, 164, 60)) { row.inviteButton },
            new UiRect("Remove", At.Right(-40, 0, 52, 60)) { row.removeButton },
        };
        row.inviteButton.Clicked.Add(row.InviteToSquad);
        row.removeButton.Clicked.Add(row.RemoveFriend);
        row.SetUser(friend);
        return node;
    }

    public void SetUser(FriendEntry friend)
    {
        this.friend = friend;
        Repaint(friend.User.Online);
    }

    public void Repaint(bool online)
    {
        isOnline = online;
        var isInRaid = online && SocialManager.Instance!.Friends.StatusOf(FriendId) == SocialManager.PlayerStatusCode.InRaid;
        onlineStatus.Value = !online ? "Offline" : isInRaid ? "In Raid" : "Online";
        onlineStatus.Color = !online ? Theme.Danger : isInRaid ? Theme.Gold : Theme.Good;
        ShowInvite();
    }

    public void InviteToSquad()
    {
        inviteButton.SetState(false);
        inviteButton.SetText("Invite Sent!");
        Invoke(OfferInvite, SecondsSent);
        MainThread.Forget(Invite(), "Inviting a friend");
    }

    public void RemoveFriend() => DialogScreen.Show(DialogScreen.DialogType.Warning, "Remove Friend",
        $"Are you sure you want to remove {friend.User.DisplayName} from your friends list?",
        () => MainThread.Forget(Remove(), "Removing a friend"), static () => { }, "Yes", "No", okCosts: true);

    protected override void OnEnabled()
    {
        SocialManager.Notices.OnFriendOnline.Subscribe(UntilDisabled, other => Show(other, online: true));
        SocialManager.Notices.OnFriendOffline.Subscribe(UntilDisabled, other => Show(other, online: false));
        SocialManager.Notices.OnUserStatusChanged.Subscribe(UntilDisabled, ShowStatus);
        SocialManager.Notices.OnSquadChanged.Subscribe(UntilDisabled, ShowInvite);
    }

    async Task Invite()
    {
        // If the invitation has failed, the player was shown why, and may try again.
        if (!await SocialManager.Instance!.Invitations.Invite(FriendId) && this.Alive()) OfferInvite();
    }

    void OfferInvite()
    {
        CancelInvoke(OfferInvite);
        inviteButton.SetState(true);
        inviteButton.SetText("Invite");
    }

    async Task Remove()
    {
        if (await SocialManager.Instance!.Friends.RemoveFriend(friend) && this.Alive()) Node.Destroy();
    }

    /// <summary>Hides the button if the friend is in the squad already, and gives its room to his name.</summary>
    void ShowInvite()
    {
        var canInvite = inviteButton.Node.Active = SocialManager.Instance?.Squad.GetSquadMember(FriendId) == null;
        username.Value = TextMeasure.Cut(Theme.Label, friend.User.DisplayName, ((UiRect)Node).Size.X - Name - (canInvite ? Invites : Removes));
    }

    void ShowStatus(string userId, SocialManager.PlayerStatusCode status)
    {
        if (userId != FriendId) return;
        friend = SocialManager.Instance!.Friends.Friends.FirstOrDefault(known => known.User.Id == userId) ?? friend;
        Repaint(isOnline);
    }

    void Show(FriendEntry other, bool online)
    {
        if (other.User.Id == FriendId) Repaint(online);
    }
}
