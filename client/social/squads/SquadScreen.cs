using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;
using Draskel.Online;

namespace Draskel.Client;

/// Who can be invited, and who is in the squad.
public sealed class SquadScreen : UIScreen
{
    const float Width = 1240, Height = 760, Column = 568, RowWidth = 552, Foot = 120;

    static readonly At footPlace = At.Bottom(Width / 4 - 8, 60, 400, 72);

    readonly List<FriendListItem> _friendListItems = [];
    readonly List<SquadMemberListItem> _squadListItems = [];
    readonly UiRect _friendListParent = Rows(), _squadListParent = Rows();
    readonly Text nobody = new() { Value = "No friend is left to invite.", Style = Theme.Body, Color = Theme.Muted.Lighter(.2f), HitTarget = false };

    /// The server may have refused a new one when the player left his last.
    readonly UiRect leave = new("Leave", footPlace), found = new("Found", footPlace);
    int lastReading;

    public override bool CanClose => true;

    public static UiRect Build()
    {
        var screen = new SquadScreen { _overlay = new(), _content = new("Squad", At.Size(Width, Height)), AnimationType = Animation.Slide };
        var panel = Panels.Titled("Squad", Width, Height, screen.Hide);
        var friends = List("Friends", -(Width / 4 - 8), screen._friendListParent);
        friends.Add(new UiRect("Nobody", At.Full(24)) { screen.nobody });
        panel.Add(friends);
        panel.Add(List("Members", Width / 4 - 8, screen._squadListParent));
        screen.leave.Add(new JuicyButton { Caption = "Leave the squad", Icon = Icon.Exit, Style = ButtonStyle.Second, Clicked = { screen.LeaveSquad } });
        screen.found.Add(new JuicyButton { Caption = "New squad", Icon = Icon.Add, Style = ButtonStyle.Own, Clicked = { screen.CreateSquad } });
        panel.Add(screen.leave);
        panel.Add(screen.found);
        screen._content.Add(panel);
        return Frame("Squad members", screen);
    }

    public override void OnShow() => Repaint();
    public override void OnHide() { }

    public void Repaint() => MainThread.Forget(RepaintAsync(), "Reading friends and squad");
    public void CreateSquad() => MainThread.Forget(Follow(SocialManager.Instance!.CreateSquad()), "Founding a squad");
    public void LeaveSquad() => MainThread.Forget(Follow(SocialManager.Instance!.LeaveSquad(false)), "Leaving the squad");

    protected override void OnEnabled()
    {
        SocialManager.OnSquadMemberJoined.Subscribe(this, OnMemberJoined);
        SocialManager.OnSquadMemberLeft.Subscribe(this, OnMemberLeft);
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        SocialManager.OnSquadMemberJoined.Unsubscribe(OnMemberJoined);
        SocialManager.OnSquadMemberLeft.Unsubscribe(OnMemberLeft);
        Clear();
    }

    protected override void OnFrame()
    {
        nobody.Node.Active = _friendListParent.Children.Count == 0;
        found.Active = SocialManager.Instance is { CurrentSquad: null };
        leave.Active = SocialManager.Instance is { SquadMembers.Count: > 1 };
    }

    async Task Follow(Task<bool> change)
    {
        if (await change && this.Alive()) Repaint();
    }

    async Task RepaintAsync()
    {
        var (social, reading) = (SocialManager.Instance!, ++lastReading);
        Clear();
        var friends = await social.GetFriendList() ?? [];
        var members = await social.GetUsers([.. social.SquadMembers.Select(static member => member.Id)]);

        // Another one may have begun meanwhile: everybody would stand there twice.
        if (reading != lastReading || !this.Alive()) return;
        foreach (var friend in friends.Where(friend => social.GetSquadMember(friend.User.Id) == null))
        {
            var row = FriendListItem.Build(friend, RowWidth);
            _friendListParent.Add(row);
            _friendListItems.Add(row.Get<FriendListItem>()!);
        }
        foreach (var user in members.OrderByDescending(user => user.Id == social.Account.Id)) Add(user);
    }

    void OnMemberJoined(SquadMember member)
    {
        if (member.Id == SocialManager.Instance!.Account.Id)
        {
            Repaint();
            return;
        }
        if (_friendListItems.Find(item => item.FriendId == member.Id) is { } friend)
        {
            _friendListItems.Remove(friend);
            friend.Node.Destroy();
        }
        Add(member.ApiUser);
    }

    void OnMemberLeft(SquadMember? member)
    {
        if (_squadListItems.Find(item => item.User.Id == member?.Id) is not { } gone) return;
        _squadListItems.Remove(gone);
        gone.Node.Destroy();
    }

    void Add(User user)
    {
        if (_squadListItems.Exists(item => item.User.Id == user.Id)) return;
        var row = SquadMemberListItem.Build(user, RowWidth);
        _squadListParent.Add(row);
        _squadListItems.Add(row.Get<SquadMemberListItem>()!);
    }

    void Clear()
    {
        _friendListParent.DestroyChildren();
        _squadListParent.DestroyChildren();
        _friendListItems.Clear();
        _squadListItems.Clear();
    }

    static UiRect Rows() => new("Rows", At.Size(RowWidth, 0)) { new Row { Vertical = true, Spacing = 8 }, new Fitter() };

    static UiRect List(string title, float x, UiRect rows) => new(title, At.Middle(x, (Foot - Panels.Top) / 2, Column, Height - Panels.Top - Foot))
    {
        new Plate(Ground.Field), new UiRect("Title", At.Top(0, -30, RowWidth - 24, 44)) { new Text { Value = title, Style = Theme.Label, Align = Corner.Left, HitTarget = false } },
        new UiRect("List", At.Full(8, 60, 8, 8)) { new Scroll(), rows },
    };
}

public sealed class SquadMemberListItem : Component
{
    readonly Text username = new() { Style = Theme.Label, Align = Corner.Left, Wraps = false, HitTarget = false };

    public User User { get; private set; } = null!;

    public static UiRect Build(User user, float width)
    {
        var item = new SquadMemberListItem();
        var row = new UiRect(user.DisplayName, At.Size(width, 84))
        {
            new Plate(Ground.Field), item,
            new UiRect("Face", At.Left(54, 0, 80, 80)) { HudParts.Drawing(static (paint, area) => Face.Draw(paint, area.Centre, isThere: true)) },
            new UiRect("Name", At.Full(106, 0, 16, 0)) { item.username },
        };
        item.SetUser(user);
        return row;
    }

    public void SetUser(User user) =>
        (User, username.Value) = (user, user.Id == SocialManager.Instance!.Account.Id ? "You" : user.DisplayName);
}
