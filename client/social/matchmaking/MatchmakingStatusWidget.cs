using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>A banner at home: a friend invites the player, or the leader has chosen a raid.</summary>
public sealed class MatchmakingStatusWidget : Component
{
    private const float Shown = 0, Hidden = 400, Seconds = .3f, Width = 560, Height = 146, ButtonWidth = 240, Edge = 6, Foot = 72;

    private readonly Text _statusText = new() { Style = Theme.Body, HitTarget = false };
    private readonly JuicyButton _acceptButton = new() { Caption = "Accept", Icon = Icon.Check, Style = ButtonStyle.Own };
    private readonly JuicyButton _declineButton = new() { Caption = "No", Icon = Icon.Ban, Style = ButtonStyle.Second };
    private readonly JuicyButton _readyButton = new() { Caption = "Ready", Style = ButtonStyle.Own };
    private readonly UiRect _banner = new("Banner", At.Top(0, Hidden, Width, Height));

    /// <summary>A dialog asks the same question. If it closes before the player has answered, the banner appears.</summary>
    private bool _isAskedElsewhere;

    /// <summary>Builds the banner at the top of the screen, between the two boxes in which characters speak. When there is nothing to say, it is moved out of
    /// view.</summary>
    public static UiRect Build(float below)
    {
        var widget = new MatchmakingStatusWidget();
        widget._acceptButton.Clicked.Add(widget.AcceptInvite);
        widget._declineButton.Clicked.Add(widget.DeclineInvite);
        widget._readyButton.Clicked.Add(static () => HUDManager.Instance!.ToggleReadyButton());
        widget._banner.Pivot = Corner.Top;
        widget._banner.Active = false;
        widget._banner.Add(new Plate(PlateStyle.Glass));
        widget._banner.Add(new UiRect("Words", At.Full(20, Edge, 20, Foot)) { widget._statusText });
        widget._banner.Add(new UiRect("Accept", At.Bottom(-130, 40, ButtonWidth, 64)) { widget._acceptButton });
        widget._banner.Add(new UiRect("Decline", At.Bottom(130, 40, ButtonWidth, 64)) { widget._declineButton });
        widget._banner.Add(new UiRect("Ready", At.Bottom(0, 40, ButtonWidth, 64)) { widget._readyButton });
        return new UiRect("Squad news", At.Top(0, -below, Width, 0)) { widget, widget._banner };
    }

    public void AcceptInvite()
    {
        SocialManager.Instance!.Invitations.Answer(accept: true);
        SelectLoadout();
    }

    public void DeclineInvite() => SocialManager.Instance!.Invitations.Answer(accept: false);

    public static void SelectLoadout() => UIManager.Instance!.GetScreen(ScreenType.StashScreen)?.Show();

    protected override void OnEnabled()
    {
        SocialManager.Notices.OnMatchmakerRemoved.Subscribe(UntilDisabled, OnRaidCancelled);
        SocialManager.Notices.OnNewLeader.Subscribe(UntilDisabled, _ => OnRaidCancelled());
        SocialManager.Notices.OnSquadLeft.Subscribe(UntilDisabled, OnRaidCancelled);
        SocialManager.Notices.OnMatchmakerStarted.Subscribe(UntilDisabled, () => Move(Hidden));
        SocialManager.Notices.OnRaidSelected.Subscribe(UntilDisabled, OnRaidSelected);
        SocialManager.Notices.OnRaidCancelled.Subscribe(UntilDisabled, OnRaidCancelled);
        SocialManager.Notices.OnPlayInviteReceived.Subscribe(UntilDisabled, OnPlayInviteReceived);
        SocialManager.Notices.OnPlayInviteAnswered.Subscribe(UntilDisabled, OnPlayInviteAnswered);
        SocialManager.Notices.OnSquadMemberReadyStatusChanged.Subscribe(UntilDisabled, OnReadyChanged);
        MultiplayerManager.OnConnectedToRoomEvent.Subscribe(UntilDisabled, OnConnectedToRoomCallback);
        LogTolvanhex.Game.Log("[Matchmaking] - Register");
        _statusText.Value = "";
    }

    protected override void OnDisabled() => LogTolvanhex.Game.Log("[Matchmaking Status Widget] - UnRegister");

    protected override void OnFrame()
    {
        if (_isAskedElsewhere && !IsDialogOpen) Move(Shown);
    }

    private static bool IsDialogOpen => UIManager.Instance?.GetScreen<DialogScreen>() is { IsOpen: true };

    private void OnPlayInviteReceived(string partyId, string username, string playId)
    {
        // During a raid, nothing is shown. The player is asked afterwards.
        if (!SocialManager.Instance!.Invitations.CanAsk) return;
        SetAnswerable(true);
        var raid = GameManager.Instance!.PlayDataInfo.GetPlayData(playId)?.Title ?? "a raid";
        Say($"{username} has invited you to play {raid}!{SocialManager.Instance.Invitations.Cost}");
        ShowButtons(isInvited: true);
        Move(IsDialogOpen ? Hidden : Shown);
        _isAskedElsewhere = IsDialogOpen;
    }

    /// <summary>Fits the banner to its text: two long names take more than two lines.</summary>
    private void Say(string words)
    {
        _statusText.Value = words;
        _banner.SizeDelta = new(Width, MathF.Max(Height, Edge + TextMeasure.Size(_statusText.Style, words, Width - 40).Y + Foot));
    }

    /// <summary>Hides the invitation once it is answered. The player may have answered it in the dialog instead of here.</summary>
    private void OnPlayInviteAnswered()
    {
        SetAnswerable(false);
        Move(Hidden);
    }

    /// <summary>Shows a member the next raid, with a button to be ready. The leader has the "Play" button for it.</summary>
    private void OnRaidSelected()
    {
        if (SocialManager.Instance is not { Squad.IsLeader: false }) return;
        var game = GameManager.Instance!;
        var squad = SocialManager.Instance.Squad.Members.Count;
        var isAlone = game.PlayDataInfo.SoloPlay || game.PlayData.GetMaxPlayers() <= squad;
        Say($"Next raid: {game.PlayData.Title}, {(isAlone ? "squad only" : "with opponents")}");

        // Updates the check mark: the player may have been ready in his last squad, but isn't in this one.
        TickReady(SocialManager.Instance.Matchmaking.IsReady);
        ShowButtons(isInvited: false);
        Move(Shown);
    }

    private void OnRaidCancelled()
    {
        _statusText.Value = "";
        Move(Hidden);
    }

    private void OnReadyChanged(string userId, bool isReady)
    {
        if (userId == SocialManager.Instance!.Account.Id) TickReady(isReady);
    }

    /// <summary>Shows a check mark on the button if the player is ready. Without it, he still has to press the button.</summary>
    private void TickReady(bool isReady) => _readyButton.Icon = isReady ? Icon.Check : 0;

    private void OnConnectedToRoomCallback()
    {
        Tweens.Kill(_banner);
        _banner.Anchored = new(0, Hidden);
        _banner.Active = false;
        _declineButton.Node.Active = false;
    }

    private void SetAnswerable(bool can) => _acceptButton.Interactable = _declineButton.Interactable = can;

    private void ShowButtons(bool isInvited)
    {
        _acceptButton.Node.Active = _declineButton.Node.Active = isInvited;
        _readyButton.Node.Active = !isInvited;
    }

    /// <summary>Moves the banner in or out of view. Out of view it is inactive: otherwise, keys would still reach its buttons.</summary>
    private void Move(float y)
    {
        Tweens.Kill(_banner);
        _isAskedElsewhere = false;
        if (y == Shown) _banner.Active = true;
        _banner.Anchored(new(0, y), Seconds).Ease(y == Shown ? Ease.OutBack : Ease.OutQuad).OnComplete(() => _banner.Active = y == Shown);
    }
}
