using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// Who comes along, and whether he is ready.
public sealed class MatchmakingScreen : UIScreen
{
    const float Right = -240, Top = -430, ButtonWidth = 194, ButtonHeight = 72, Aside = (SquadWidget.Width - ButtonWidth) / 2;

    readonly UiRect _leaveSquadButton = new("Leave", At.TopRight(Right + Aside, Top - 164, ButtonWidth, ButtonHeight));
    readonly UiRect members = new("Members", At.TopRight(Right - Aside, Top - 164, ButtonWidth, ButtonHeight));
    Node? _previewScene;

    public override bool CanClose => true;

    /// Behind it the headquarters go on.
    public override bool IsInFront => false;

    public static UiRect Build()
    {
        // Toasts stand at the player's feet: where they usually do, a member reads which raid is next. Lower down, long ones would reach the buttons.
        var screen = new MatchmakingScreen { _content = new("Squad", At.Full()), AllowOverlayClose = false, DontPlaySound = true, ToastHeight = -325 };
        screen._leaveSquadButton.Add(new JuicyButton { Caption = "Leave", Style = ButtonStyle.Second, Clicked = { screen.LeaveSquad } });
        screen._content.Add(SquadWidget.Build(At.TopRight(Right, Top, SquadWidget.Width, SquadWidget.Height)));
        screen._content.Add(screen._leaveSquadButton);
        screen.members.Add(new JuicyButton { Caption = "Members", Style = ButtonStyle.Second, Clicked = { ShowInviteScreen } });
        screen._content.Add(screen.members);
        return Frame("Matchmaking", screen);
    }

    public static void ShowInviteScreen() => UIManager.Instance!.ShowPopup<SquadScreen>();
    public void LeaveSquad() => MainThread.Forget(SocialManager.Instance!.Squad.LeaveSquad(), "Leaving the squad");

    /// Behind all others: it stays while they come and go.
    public override void Show()
    {
        base.Show();
        ((UiRect)Node).SetFirst();
    }

    public override void InitScreen()
    {
        _previewScene = Scenes.Find<SquadLobbyPreview>(inactive: true)?.Node;
        GameManager.OnStateChange.Subscribe(this, state =>
        {
            if (state == GameManager.State.Lobby) Show();
        });
        SocialManager.Notices.OnSquadMemberReadyStatusChanged.Subscribe(this, (id, ready) =>
        {
            if (ready && id == SocialManager.Instance!.Account.Id) ShowAtHome();
        });
        SocialManager.Notices.OnSquadJoined.Subscribe(this, squad =>
        {
            if (squad.Presences.Count > 1) ShowAtHome();
        });
        SocialManager.Notices.OnSquadMemberJoined.Subscribe(this, _ => ShowAtHome());

        // While it's closed, too: whoever leads now must be able to play.
        SocialManager.Notices.OnSquadChanged.Subscribe(this, UpdateButtons);
        SocialManager.Notices.OnNewLeader.Subscribe(this, _ => UpdateButtons());
    }

    /// The server may answer when the raid has begun: there it would take the player's controls away.
    void ShowAtHome()
    {
        if (GameManager.IsAtHome) Show();
    }

    public override void OnShow()
    {
        if (_previewScene != null) _previewScene.Active = true;
        UpdateButtons();
    }

    public override void OnHide()
    {
        if (_previewScene != null) _previewScene.Active = false;
    }

    public void UpdateButtons()
    {
        var social = SocialManager.Instance!;

        // For somebody alone "Invite" says it all.
        (_leaveSquadButton.Active, members.Active) = (social.Squad.Members.Count > 1, social.Squad.Members.Count != 1);
        if (HUDManager.Instance is not { } hud) return;
        if (social.Squad.IsLeader) hud.ShowPlayButton();
        else hud.ShowReadyButton();
    }
}
