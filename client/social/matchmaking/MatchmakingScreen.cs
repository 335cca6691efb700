using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>The squad's members at home, and whether they are ready.</summary>
public sealed class MatchmakingScreen : UIScreen
{
    private const float Right = -240, Top = -430, ButtonWidth = 194, ButtonHeight = 72, Aside = (SquadWidget.Width - ButtonWidth) / 2;

    private readonly UiRect _leaveSquadButton = new("Leave", At.TopRight(Right + Aside, Top - 164, ButtonWidth, ButtonHeight));
    private readonly UiRect _members = new("Members", At.TopRight(Right - Aside, Top - 164, ButtonWidth, ButtonHeight));
    private Node? _previewScene;

    public override bool CanClose => true;

    /// <summary>False: the headquarters behind this screen can still be used.</summary>
    public override bool IsInFront => false;

    public static UiRect Build()
    {
        // Toasts are shown at the character's feet. Their usual place is taken by the banner that shows a member the next raid. Further down, long toasts would
        // cover the buttons.
        var screen = new MatchmakingScreen
        {
            Content = new("Squad", At.Full()), AllowOverlayClose = false, DontPlaySound = true, ToastHeight = -325,
        };
        screen._leaveSquadButton.Add(new JuicyButton { Caption = "Leave", Style = ButtonStyle.Second, Clicked = { screen.LeaveSquad } });
        screen.Content.Add(SquadWidget.Build(At.TopRight(Right, Top, SquadWidget.Width, SquadWidget.Height)));
        screen.Content.Add(screen._leaveSquadButton);
        screen._members.Add(new JuicyButton { Caption = "Members", Style = ButtonStyle.Second, Clicked = { ShowInviteScreen } });
        screen.Content.Add(screen._members);
        return Frame("Matchmaking", screen);
    }

    public static void ShowInviteScreen() => UIManager.Instance!.ShowPopup<SquadScreen>();
    public void LeaveSquad() => MainThread.Forget(SocialManager.Instance!.Squad.LeaveSquad(), "Leaving the squad");

    /// <summary>Puts this screen behind all others, since it stays open while they come and go.</summary>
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

        // The buttons are updated even while the screen is closed: a new leader needs his "Play" button.
        SocialManager.Notices.OnSquadChanged.Subscribe(this, UpdateButtons);
        SocialManager.Notices.OnNewLeader.Subscribe(this, _ => UpdateButtons());
    }

    /// <summary>Shows the screen, but only at home. The server may answer so late that a raid has begun, and there the screen would take the controls from the
    /// player.</summary>
    private void ShowAtHome()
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

        // A player who is alone only needs "Invite".
        _leaveSquadButton.Active = social.Squad.Members.Count > 1;
        _members.Active = social.Squad.Members.Count != 1;
        if (HUDManager.Instance is not { } hud) return;
        if (social.Squad.IsLeader) hud.ShowPlayButton();
        else hud.ShowReadyButton();
    }
}
