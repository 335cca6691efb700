/*
 * Puts the friends, the squad, the waiting requests and the search for new friends on one screen
 * that fills the window. Build creates the panels around the widgets held in the fields, and
 * OnShow resets what an earlier visit left behind. OnFrame copies the request count, the ready
 * state and the friend counts from SocialManager, while the leave button follows squad notices. In
 * the other direction, the name and search fields start asynchronous calls, whose results reach
 * the widgets only if the screen still exists.
 */
using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;
using Draskel.Online;

namespace Draskel.Client;

/// <summary>Friends on the left, the squad in the middle, new friends on the right.</summary>
public sealed class SocialScreen : UIScreen
{
    private const float Left = 600, Right = 540, Inner = 16, Finding = 532, Gap = 24, Row = 72, Foot = 92;

    private readonly TextInput _usernameInputField = new() { MostLetters = 20, Hint = "Your name" };
    private readonly JuicyButton _ask = new() { Caption = "Send request", Style = ButtonStyle.Second };
    private readonly TextInput _friendSearchInputField = new() { MostLetters = 400, Hint = "Your friend's name or link" };
    private readonly Text _friendCodeText = new() { Style = Theme.Body, Color = Theme.Muted.Lighter(.2f), Align = Corner.Top, HitTarget = false };
    private readonly Text _requestSentText = new()
    {
        Value = "Request sent", Style = Theme.Caption, Color = Theme.Good.Lighter(.1f), Align = Corner.Left, HitTarget = false,
    };
    private readonly NotificationDotController _socialButtonNotificationDot = new();
    private readonly UiRect _leaveSquadButton = new("Leave the squad", At.Bottom(165, Foot, 310, 86));
    /// <summary>
    /// The place of the ready button is kept apart from the button itself, so that ShowLeaving can
    /// move it.
    /// </summary>
    private readonly UiRect _readyPlace = new("Ready", At.Bottom(0, Foot, 310, 86));
    private readonly JuicyButton _ready = new() { Caption = "Ready", Style = ButtonStyle.Next, Clicked = { static () => HUDManager.Instance!.SayReady() } };
    private readonly Text _online = new() { Style = Theme.Label, Color = Theme.Good.Lighter(.1f), Align = Corner.Right, Wraps = false, HitTarget = false };
    private readonly Text _total = new() { Style = Theme.Caption, Color = Theme.Muted.Lighter(.2f), HitTarget = false };
    private readonly Text _linkText = new() { Style = Theme.Body, Color = Theme.Muted.Lighter(.2f), Align = Corner.TopLeft, HitTarget = false };
    /// <summary>
    /// Set by BuildFriends, which therefore has to run before OnShow selects a tab.
    /// </summary>
    private TabController _tabController = null!;
    /// <summary>
    /// The list that the labels were last written from. It starts as null, so the first frame with
    /// a loaded list fills them.
    /// </summary>
    private IReadOnlyList<FriendEntry>? _counted;

    public override bool CanClose => true;

    public static UiRect Build()
    {
        var screen = new SocialScreen { Content = new("Content", At.Full()), FillsWindow = true, ToastHeight = -330 };
        var room = MenuBackdrop.Build("Squad", screen.Hide, light: new(0, 20));
        room.Add(screen.BuildSquad());
        room.Add(screen.BuildFriends());
        room.Add(screen.BuildRequests());
        room.Add(screen.BuildFinding());
        screen.Content.Add(room);
        return Frame("Social", screen);
    }

    /// <summary>
    /// Needs a SocialManager, since ShowName reads the account from it.
    /// </summary>
    public override void OnShow()
    {
        ShowName();
        _requestSentText.Node.Active = false;
        _tabController.SelectTab(0);
        Tracking.TrackEvent("SCREEN_Social_displayed", new() { ["context"] = Context ?? "" });
    }

    public override void OnHide() { }

    public async Task TryAddFriend()
    {
        // The field is empty after a sent request, when a second press may still come.
        var who = _friendSearchInputField.Value;
        // Only the check ignores surrounding spaces; the text is passed on as it was typed.
        if (who.Trim() == "") return;
        var isSent = await SocialManager.Instance!.Friends.TryAddFriend(who);
        if (!this.Alive()) return;
        // A failure also hides the message of an earlier success, and leaves the typed text in the
        // field for another try.
        _requestSentText.Node.Active = isSent;
        if (!isSent) return;
        _friendSearchInputField.Value = "";
        Keys.Leave(_friendSearchInputField, _ask);
    }

    /// <summary>
    /// Asks for a new name, then shows whichever name the account has afterwards. After a refusal,
    /// the field thus returns to the old one.
    /// </summary>
    public async Task UpdateUsername(string username)
    {
        var social = SocialManager.Instance!;
        // Read before the request, because the account may carry the new name once that has been
        // accepted.
        var old = social.Account.DisplayName;
        var isAccepted = await social.TrySetUsername(username);
        if (isAccepted) Tracking.TrackEvent("Player_Update_Name", new() { ["old"] = old, ["new"] = username });
        // The event above is tracked even if the screen has gone meanwhile; only the widgets need
        // it alive.
        if (!this.Alive()) return;
        ShowName();
        if (!isAccepted) DialogScreen.FocusAfterwards(_usernameInputField);
    }

    public void LeaveSquad() => MainThread.Forget(SocialManager.Instance!.Squad.LeaveSquad(), "Leaving the squad");
    public void ShareInvite() => SocialManager.Instance!.Invitations.ShareInviteLink();

    protected override void OnEnabled()
    {
        SocialManager.Notices.OnSquadChanged.Subscribe(UntilDisabled, ShowLeaving);
        // Any accepted request hides the message, whoever accepted it, as the screen doesn't
        // remember whom it was about.
        SocialManager.Notices.OnRemoteFriendRequestAccepted.Subscribe(UntilDisabled, _ => _requestSentText.Node.Active = false);
        // The squad may have changed while the screen was disabled and heard no notices.
        ShowLeaving();
    }

    protected override void OnFrame()
    {
        if (SocialManager.Instance is not { IsInitialized: true } social) return;
        _socialButtonNotificationDot.NotificationCount = social.Friends.PendingFriendRequests.Count;
        // A leader gets no check mark, even if his own member entry is marked as ready. A player
        // who isn't found in the squad counts as not ready.
        var isReadyMember = !social.Squad.IsLeader && social.Squad.GetSquadMember(social.Account.Id) is { IsReady: true };
        _ready.Caption = social.Squad.IsLeader ? "Play" : "Ready";
        _ready.Icon = isReadyMember ? Icon.Check : 0;
        CountFriends(social);
    }

    private void ShowName()
    {
        var me = SocialManager.Instance!.Account.User;
        _usernameInputField.Value = me.DisplayName;
        _friendCodeText.Value = $"Friends find you as <b>{me.Username}</b>";
    }

    /// <summary>Each change makes a new list, so comparing the references is enough.</summary>
    private void CountFriends(SocialManager social)
    {
        if (social.Friends.Friends == _counted) return;
        _counted = social.Friends.Friends;
        _online.Value = $"{social.Friends.OnlineFriends.Count} online";
        _total.Value = $"{_counted.Count} of {SocialManager.MaxFriends} friends";
        // The promise depends on the limit for friendships by link: below MostByLink the opener
        // becomes a friend, from that number on he only sends a request.
        _linkText.Value = $"Or share a link. Who opens it {(_counted.Count < FriendLimits.MostByLink ? "becomes your friend" : "sends you a request")}.";
    }

    private void ShowLeaving()
    {
        // False as well when there is no SocialManager or no squad. A squad with only the player
        // in it gives him nobody to leave.
        var canLeave = _leaveSquadButton.Active = SocialManager.Instance is { Squad.Current: not null, Squad.Members.Count: > 1 };
        // Both buttons are 310 wide. At -165 and 165 they stand side by side with a gap of 20;
        // without the leave button, the ready button moves to the middle.
        _readyPlace.Anchored = new(canLeave ? -165 : 0, Foot);
    }

    private UiRect BuildSquad()
    {
        _usernameInputField.EndEdit.Subscribe(this, name =>
        {
            // Nothing is sent if the edit ends while the screen isn't open, or if the name is the
            // same as before.
            if (IsOpen && name != SocialManager.Instance!.Account.DisplayName) MainThread.Forget(UpdateUsername(name), "Changing the name");
        });

        // The focus stays here and doesn't go to the orange button: a second Enter would start a raid.
        _usernameInputField.Entered.Subscribe(this, _ => Keys.GoOnFrom(_usernameInputField));
        _leaveSquadButton.Add(new JuicyButton { Caption = "Leave", Icon = Icon.Exit, Style = ButtonStyle.Second, Clicked = { LeaveSquad } });
        _readyPlace.Add(_ready);
        return new("You", MenuBackdrop.Column(0, 660))
        {
            CharacterPreview.Build(At.Middle(-136, -20, 380, 700), standsAside: true),
            SquadPartnerPanel.Build(At.Middle(192, -20, 270, 700)),
            new UiRect("Name", At.Top(0, -44, 440, Row)) { _usernameInputField },
            new UiRect("Code", At.Top(0, -126, 620, 72)) { _friendCodeText },
            _leaveSquadButton, _readyPlace,
        };
    }

    private UiRect BuildFriends()
    {
        // The list is 600 - 32 = 568 wide. The foot keeps 150 free below it for the tab buttons,
        // which reach up to 52 + 36 = 88, and the total, which reaches up to 118 + 20 = 138.
        const float width = Left - 2 * Inner, foot = 150;
        var friends = new FriendListView { Width = width, Nobody = "Nobody yet. Ask a friend for his name, or send him your link." };
        var met = new RecentUsersList { Width = width, Nobody = "Whoever was your mate and is no friend yet stands here." };
        var pages = new UiRect("Lists", At.Full());
        TabControllerButton friendsButton = new() { Caption = "Friends" }, metButton = new() { Caption = "Met lately" };
        Page("Friends", friends, _online);
        Page("Met lately", met, null);
        // Finds the pages by their position, so the two Page calls must come first and in the same
        // order as the buttons here.
        _tabController = new()
        {
            TabButtonPairs = [new(friendsButton, pages.Children[0].Get<Tab>()!), new(metButton, pages.Children[1].Get<Tab>()!)],
        };
        // Two halves of (568 - 16) / 2 = 276 fill the width, with one Inner between them.
        const float half = (width - Inner) / 2;
        return new("Friends", MenuBackdrop.Column(MenuBackdrop.Margin + Left / 2, Left) with { Min = Corner.BottomLeft, Max = Corner.TopLeft })
        {
            new Plate(), _tabController, pages, new UiRect("Total", At.Bottom(0, 118, width, 40)) { _total },
            new UiRect("Friends", At.BottomLeft(Inner + half / 2, 52, half, Row)) { friendsButton },
            new UiRect("Met", At.BottomRight(-Inner - half / 2, 52, half, Row)) { metButton },
        };

        // Adds a page with its title and list to the shared area; a null count leaves out the
        // number in the corner.
        void Page(string title, UserList list, Text? count)
        {
            var page = new UiRect(title, At.Full()) { new Tab(), Title(title), list.Build("List", At.Full(Inner, 84, Inner, foot)) };
            if (count != null) page.Add(new UiRect("Count", At.TopRight(-124, -42, 200, 44)) { count });
            pages.Add(page);
        }
    }

    private UiRect BuildRequests()
    {
        var list = new FriendInvitesListView { Width = Right - 2 * Inner, Nobody = "Nobody waits for an answer." };
        // The lower edge of this panel: just above the search panel, which stands on the
        // backdrop's foot and is Finding high.
        const float below = MenuBackdrop.Foot + Finding + Gap;
        // The panel stretches with the window, so its height is given as what is missing from the
        // full height. With a Top of 100 and 600 below, it is 700 shorter than its parent, and its
        // centre lies (600 - 100) / 2 = 250 above the parent's centre.
        var place = new At(Corner.BottomRight, Corner.TopRight, new(-MenuBackdrop.Margin - Right / 2, (below - MenuBackdrop.Top) / 2), new(Right, -MenuBackdrop.Top - below));
        var panel = new UiRect("Requests", place)
        {
            new Plate(), Title("Requests"), new UiRect("Count", At.TopLeft(268, -42, 40, 40)) { _socialButtonNotificationDot },
            list.Build("List", At.Full(Inner, 84, Inner, Inner)),
        };
        _socialButtonNotificationDot.Initialize();
        return panel;
    }

    private UiRect BuildFinding()
    {
        const float width = Right - 2 * Gap;
        _ask.Clicked.Add(() => MainThread.Forget(TryAddFriend(), "Asking for friendship"));
        // Enter does the same as the button. If both come in quick succession, the second finds an
        // empty field once the first request has been sent, and stops there.
        _friendSearchInputField.Entered.Subscribe(this, _ =>
        {
            Keys.GoOnFrom(_friendSearchInputField);
            MainThread.Forget(TryAddFriend(), "Asking for friendship");
        });
        return new("Find a friend", At.BottomRight(-MenuBackdrop.Margin - Right / 2, MenuBackdrop.Foot + Finding / 2, Right, Finding))
        {
            new Plate(), Title("Find a friend"),
            new UiRect("Search", At.Top(0, -128, width, Row)) { _friendSearchInputField },
            new UiRect("Ask", At.Top(0, -216, width, Row)) { _ask },
            new UiRect("Sent", At.Top(0, -274, width, 36)) { _requestSentText },
            new UiRect("Hint", At.Top(0, -344, width, 80)) { _linkText },
            new UiRect("Share", At.Bottom(0, 68, width, Row))
            {
                new JuicyButton { Caption = "Copy link", Icon = Icon.Share, Style = ButtonStyle.Second, Clicked = { ShareInvite } },
            },
        };
    }

    /// <summary>
    /// The heading is drawn from the left edge of its area and centred on its height, so titles of
    /// different lengths start at the same place.
    /// </summary>
    private static UiRect Title(string text) => new("Title", At.TopLeft(220, -42, 400, 60))
    {
        HudParts.Drawing((paint, area) => Heading.Draw(paint, new(area.X, area.Centre.Y), text)),
    };
}
