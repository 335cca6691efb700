using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;
using Draskel.Online;

namespace Draskel.Client;

/// <summary>Friends who can be invited, and the squad's members.</summary>
public sealed class SquadScreen : UIScreen
{
    private const float Width = 1240, Height = 760, Column = 568, RowWidth = 552, Foot = 120;

    private static readonly At FootPlace = At.Bottom(Width / 4 - 8, 60, 400, 72);

    private readonly UiRect _friendListParent = Rows(), _squadListParent = Rows();
    private readonly Text _nobody = new() { Value = "No friend is left to invite.", Style = Theme.Body, Color = Theme.Muted.Lighter(.2f), HitTarget = false };

    /// <summary>The places of two buttons. With the button in <c>_found</c>, a player without a squad founds one: the server may have refused him a new squad
    /// when he left his last.</summary>
    private readonly UiRect _leave = new("Leave", FootPlace), _found = new("Found", FootPlace);
    private int _lastReading;
    private bool _isRead;

    public override bool CanClose => true;

    public static UiRect Build()
    {
        var screen = new SquadScreen { Overlay = new(), Content = new("Squad", At.Size(Width, Height)), AnimationType = Animation.Slide };
        var panel = Panels.Titled("Squad", Width, Height, screen.Hide);
        var friends = List("Friends", -(Width / 4 - 8), screen._friendListParent);
        friends.Add(new UiRect("Nobody", At.Full(24)) { screen._nobody });
        panel.Add(friends);
        panel.Add(List("Members", Width / 4 - 8, screen._squadListParent));
        screen._leave.Add(new JuicyButton { Caption = "Leave the squad", Icon = Icon.Exit, Style = ButtonStyle.Second, Clicked = { screen.LeaveSquad } });
        screen._found.Add(new JuicyButton { Caption = "New squad", Icon = Icon.Add, Style = ButtonStyle.Own, Clicked = { screen.CreateSquad } });
        panel.Add(screen._leave);
        panel.Add(screen._found);
        screen.Content.Add(panel);
        return Frame("Squad members", screen);
    }

    public override void OnShow() => Repaint();
    public override void OnHide() { }

    public void Repaint() => MainThread.Forget(RepaintAsync(), "Reading friends and squad");
    public void CreateSquad() => MainThread.Forget(SocialManager.Instance!.Squad.Need(), "Founding a squad");
    public void LeaveSquad() => MainThread.Forget(SocialManager.Instance!.Squad.LeaveSquad(), "Leaving the squad");

    protected override void OnEnabled() => SocialManager.Notices.OnSquadChanged.Subscribe(UntilDisabled, Repaint);

    protected override void OnDisabled()
    {
        base.OnDisabled();
        _isRead = false;
        Clear();
    }

    protected override void OnFrame()
    {
        _nobody.Node.Active = _isRead && _friendListParent.Children.Count == 0;
        _found.Active = SocialManager.Instance is { Squad.Current: null };
        _leave.Active = SocialManager.Instance is { Squad.Members.Count: > 1 };
    }

    private async Task RepaintAsync()
    {
        var social = SocialManager.Instance!;
        var reading = ++_lastReading;
        var friends = await social.Friends.GetFriendList() ?? [];
        var members = await social.GetUsers([.. social.Squad.Members.Select(static member => member.Id)]);

        // If another reading has begun since then, it adds the rows. Otherwise, each player would be listed twice.
        if (reading != _lastReading || !this.Alive()) return;
        _isRead = true;
        Clear();
        foreach (var friend in friends.Where(friend => social.Squad.GetSquadMember(friend.User.Id) == null))
            _friendListParent.Add(FriendListItem.Build(friend, RowWidth));
        foreach (var user in members.OrderByDescending(user => user.Id == social.Account.Id))
            _squadListParent.Add(SquadMemberListItem.Build(user, RowWidth));
    }

    private void Clear()
    {
        _friendListParent.DestroyChildren();
        _squadListParent.DestroyChildren();
    }

    private static UiRect Rows() => new("Rows", At.Size(RowWidth, 0)) { new Row { Vertical = true, Spacing = 8 }, new Fitter() };

    private static UiRect List(string title, float x, UiRect rows)
    {
        var heading = new Text { Value = title, Style = Theme.Label, Align = Corner.Left, HitTarget = false };
        return new(title, At.Middle(x, (Foot - Panels.Top) / 2, Column, Height - Panels.Top - Foot))
        {
            new Plate(PlateStyle.Field),
            new UiRect("Title", At.Top(0, -30, RowWidth - 24, 44)) { heading },
            new UiRect("List", At.Full(8, 60, 8, 8)) { new ScrollArea(), rows },
        };
    }
}

public sealed class SquadMemberListItem : Component
{
    private const float Name = 106, Edge = 16;

    private readonly Text _username = new() { Style = Theme.Label, Align = Corner.Left, Wraps = false, HitTarget = false };

    public User User { get; private set; } = null!;

    public static UiRect Build(User user, float width)
    {
        var item = new SquadMemberListItem();
        var row = new UiRect(user.DisplayName, At.Size(width, 84))
        {
            new Plate(PlateStyle.Field), item,
            new UiRect("Face", At.Left(54, 0, 80, 80)) { HudParts.Drawing(static (paint, area) => PlayerAvatar.Draw(paint, area.Centre, isThere: true)) },
            new UiRect("Name", At.Full(Name, 0, Edge, 0)) { item._username },
        };
        item.SetUser(user);
        return row;
    }

    public void SetUser(User user)
    {
        var isMe = user.Id == SocialManager.Instance!.Account.Id;
        User = user;
        _username.Value = isMe ? "You" : TextMeasure.Cut(Theme.Label, user.DisplayName, ((UiRect)Node).Size.X - Name - Edge);
    }
}
