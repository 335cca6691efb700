/*
 * Fills a row with a squad member's name, standing and presence, and keeps it current while the
 * row is enabled. Build lays out the node and then calls SetUser, which writes the whole row. The
 * notices subscribed in OnEnabled either run SetUser again or replace just the status text and
 * icon. Who leads is read from SocialManager.Instance each time, so that instance must exist
 * before a row is built.
 */
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;
using Draskel.Online;

namespace Draskel.Client;

/// <summary>One member's row, with a button for the leader to send him away.</summary>
public sealed class SquadInfoDisplayer : Component
{
    public const float Height = 72;
    private const float Name = 56, Kicks = 74, Edge = 8;
    private const string Leader = "<color=green>Leader";

    private readonly Text _playerName = new() { Style = Theme.Body, Align = Corner.Left, Wraps = false, HitTarget = false };
    private readonly Text _playerStatus = new() { Style = Theme.Caption, Align = Corner.Left, Wraps = false, HitTarget = false };
    private readonly Image _playerStatusImage = new() { HitTarget = false };

    /// <summary>Its icon isn't a cross, since Escape presses buttons with one.</summary>
    private readonly JuicyButton _kickButton = new() { Icon = Icon.Ban, Style = ButtonStyle.Tool };

    public SquadMember User { get; private set; } = null!;

    public static UiRect Build(SquadMember member, float width)
    {
        var row = new SquadInfoDisplayer();
        var node = new UiRect(member.DisplayName, At.Size(width, Height))
        {
            new Plate(PlateStyle.Field), row,
            new UiRect("Presence", At.Left(28, 0, 24, 24)) { row._playerStatusImage },
            new UiRect("Name", At.Full(Name, 4, Edge, 34)) { row._playerName },
            new UiRect("Status", At.Full(Name, 36, Kicks, 6)) { row._playerStatus },
            new UiRect("Kick", At.Right(-38, 0, 64, 60)) { row._kickButton },
        };
        row._kickButton.Clicked.Add(row.Kick);
        // Comes after the node is built, since SetUser reads the node's width to fit the name.
        row.SetUser(member);
        return node;
    }

    public void SetUser(SquadMember member)
    {
        var social = SocialManager.Instance!;
        var isMe = member.Id == social.Account.Id;
        // Set before the lines below, because CanKick, IsLeader and ReadinessIn all read User.
        User = member;
        // The name gets the width that the button leaves free. In a row 400 wide that is 400 - 56
        // - 74 = 270 with the button, and 400 - 56 - 8 = 336 without it.
        var room = ((UiRect)Node).Size.X - Name - (CanKick ? Kicks : Edge);
        _playerName.Value = TextMeasure.Cut(Theme.Body, member.DisplayName, room, isMe ? " (You)" : "");
        _playerStatus.Value = IsLeader ? Leader : ReadinessIn(member.Status);
        ShowPresence(member.Status);
        _kickButton.Node.Active = CanKick;
    }

    protected override void OnEnabled()
    {
        // A new leader changes the button and the name's room as well as the status, so the whole
        // row is written again.
        SocialManager.Notices.OnNewLeader.Subscribe(UntilDisabled, _ => SetUser(User));
        SocialManager.Notices.OnAccountUpdated.Subscribe(UntilDisabled, OnAccountUpdated);
        SocialManager.Notices.OnSquadMemberReadyStatusChanged.Subscribe(UntilDisabled, OnReadyChanged);
        SocialManager.Notices.OnUserStatusChanged.Subscribe(UntilDisabled, OnStatusChanged);
    }

    /// <summary>
    /// Squad.IsLeader is also true while there is no squad. The player's own row never gets the
    /// button.
    /// </summary>
    private bool CanKick => SocialManager.Instance!.Squad.IsLeader && User.Id != SocialManager.Instance.Account.Id;
    private bool IsLeader => User.Id == SocialManager.Instance!.Squad.LeaderId;

    /// <summary>
    /// Only sends the message. The row itself isn't changed here, as the member's own game has to
    /// leave the squad.
    /// </summary>
    private void Kick() => MainThread.Forget(SocialManager.Instance!.Squad.KickSquadMember(User.Id), "Sending a member away");

    private void OnAccountUpdated(Account account)
    {
        // Takes the record from the squad by id, since the squad makes new records when it is
        // received again after a lost connection.
        if (account.Id == User.Id && SocialManager.Instance!.Squad.GetSquadMember(User.Id) is { } member) SetUser(member);
    }

    private void OnReadyChanged(string userId, bool ready)
    {
        // The leader's row keeps its label, whether he is ready or not.
        if (userId == User.Id && !IsLeader) _playerStatus.Value = ReadinessIn(User.Status);
    }

    private void OnStatusChanged(string userId, SocialManager.PlayerStatusCode status)
    {
        if (userId != User.Id) return;

        // A member's status is sent again whenever he comes home. If "Online" were shown then, it would hide who leads and who isn't ready.
        _playerStatus.Value = status != SocialManager.PlayerStatusCode.Online ? SocialManager.GetStatusMessage(status)
            : IsLeader ? Leader : ReadinessIn(status);
        ShowPresence(status);
    }

    private void ShowPresence(SocialManager.PlayerStatusCode status)
    {
        // Every status but Online gets the clock, so a member in a raid and one who is offline
        // differ only in the text.
        var isOnline = status == SocialManager.PlayerStatusCode.Online;
        _playerStatusImage.Sprite = Sprite.Of(isOnline ? Icon.Person : Icon.Clock);
        _playerStatusImage.Color = isOnline ? Theme.Good : Theme.Gold;
    }

    /// <summary>Whether the member is ready. In a raid, his status is shown instead, since it says why he can't be.</summary>
    private string ReadinessIn(SocialManager.PlayerStatusCode status)
    {
        if (status == SocialManager.PlayerStatusCode.InRaid) return SocialManager.GetStatusMessage(status);
        return User.IsReady ? "<color=green>I'm Ready" : "<color=red>Not Ready";
    }
}
