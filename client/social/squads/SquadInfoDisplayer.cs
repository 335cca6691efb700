using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;
using Draskel.Online;

namespace Draskel.Client;

/// <summary>One member's row, with a button for the leader to send him away.</summary>
public sealed class SquadInfoDisplayer : Component
{
    public const float Height = 72;
    const float Name = 56, Kicks = 74, Edge = 8;
    const string Leader = "<color=green>Leader";

    readonly Text playerName = new() { Style = Theme.Body, Align = Corner.Left, Wraps = false, HitTarget = false };
    readonly Text playerStatus = new() { Style = Theme.Caption, Align = Corner.Left, Wraps = false, HitTarget = false };
    readonly Image playerStatusImage = new() { HitTarget = false };

    /// <summary>Its icon isn't a cross, since Escape presses buttons with one.</summary>
    readonly JuicyButton kickButton = new() { Icon = Icon.Ban, Style = ButtonStyle.Tool };

    public SquadMember user { get; private set; } = null!;

    public static UiRect Build(SquadMember member, float width)
    {
        var row = new SquadInfoDisplayer();
        var node = new UiRect(member.DisplayName, At.Size(width, Height))
        {
            new Plate(Ground.Field), row,
            new UiRect("Presence", At.Left(28, 0, 24, 24)) { row.playerStatusImage },
            new UiRect("Name", At.Full(Name, 4, Edge, 34)) { row.playerName },
            new UiRect("Status", At.Full(Name, 36, Kicks, 6)) { row.playerStatus },
            new UiRect("Kick", At.Right(-38, 0, 64, 60)) { row.kickButton },
        };
        row.kickButton.Clicked.Add(row.Kick);
        row.SetUser(member);
        return node;
    }

    public void SetUser(SquadMember member)
    {
        var social = SocialManager.Instance!;
        var isMe = member.Id == social.Account.Id;
        user = member;
        var room = ((UiRect)Node).Size.X - Name - (CanKick ? Kicks : Edge);
        playerName.Value = TextMeasure.Cut(Theme.Body, member.DisplayName, room, isMe ? " (You)" : "");
        playerStatus.Value = IsLeader ? Leader : ReadinessIn(member.Status);
        ShowPresence(member.Status);
        kickButton.Node.Active = CanKick;
    }

    protected override void OnEnabled()
    {
        SocialManager.Notices.OnNewLeader.Subscribe(UntilDisabled, _ => SetUser(user));
        SocialManager.Notices.OnAccountUpdated.Subscribe(UntilDisabled, OnAccountUpdated);
        SocialManager.Notices.OnSquadMemberReadyStatusChanged.Subscribe(UntilDisabled, OnReadyChanged);
        SocialManager.Notices.OnUserStatusChanged.Subscribe(UntilDisabled, OnStatusChanged);
    }

    bool CanKick => SocialManager.Instance!.Squad.IsLeader && user.Id != SocialManager.Instance.Account.Id;
    bool IsLeader => user.Id == SocialManager.Instance!.Squad.LeaderId;

    void Kick() => MainThread.Forget(SocialManager.Instance!.Squad.KickSquadMember(user.Id), "Sending a member away");

    void OnAccountUpdated(Account account)
    {
        if (account.Id == user.Id && SocialManager.Instance!.Squad.GetSquadMember(user.Id) is { } member) SetUser(member);
    }

    void OnReadyChanged(string userId, bool ready)
    {
        if (userId == user.Id && !IsLeader) playerStatus.Value = ReadinessIn(user.Status);
    }

    void OnStatusChanged(string userId, SocialManager.PlayerStatusCode status)
    {
        if (userId != user.Id) return;

        // A member's status is sent again whenever he comes home. If "Online" were shown then, it would hide who leads and who isn't ready.
        playerStatus.Value = status != SocialManager.PlayerStatusCode.Online ? SocialManager.GetStatusMessage(status)
            : IsLeader ? Leader : ReadinessIn(status);
        ShowPresence(status);
    }

    void ShowPresence(SocialManager.PlayerStatusCode status)
    {
        var isOnline = status == SocialManager.PlayerStatusCode.Online;
        playerStatusImage.Sprite = Sprite.Of(isOnline ? Icon.Person : Icon.Clock);
        playerStatusImage.Color = isOnline ? Theme.Good : Theme.Gold;
    }

    /// <summary>Whether the member is ready. In a raid, his status is shown instead, since it says why he can't be.</summary>
    string ReadinessIn(SocialManager.PlayerStatusCode status)
    {
        if (status == SocialManager.PlayerStatusCode.InRaid) return SocialManager.GetStatusMessage(status);
        return user.IsReady ? "<color=green>I'm Ready" : "<color=red>Not Ready";
    }
}
