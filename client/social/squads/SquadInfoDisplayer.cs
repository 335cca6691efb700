using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;
using Draskel.Online;

namespace Draskel.Client;

/// One member of the squad in a line, with a way out for the leader to show him.
public sealed class SquadInfoDisplayer : Component
{
    public const float Height = 72;
    const float Name = 56, Kicks = 74, Edge = 8;
    const string Leader = "<color=green>Leader";

    readonly Text playerName = new() { Style = Theme.Body, Align = Corner.Left, Wraps = false, HitTarget = false };
    readonly Text playerStatus = new() { Style = Theme.Caption, Align = Corner.Left, Wraps = false, HitTarget = false };
    readonly Image playerStatusImage = new() { HitTarget = false };

    /// No cross: Escape presses those.
    readonly JuicyButton kickButton = new() { Icon = Icon.Ban, Style = ButtonStyle.Tool };

    public SquadMember user { get; private set; } = null!;

    public static UiRect Build(SquadMember member, float width)
    {
        var line = new SquadInfoDisplayer();
        var node = new UiRect(member.DisplayName, At.Size(width, Height))
        {
            new Plate(Ground.Field), line,
            new UiRect("Presence", At.Left(28, 0, 24, 24)) { line.playerStatusImage },
            new UiRect("Name", At.Full(Name, 4, Edge, 34)) { line.playerName },
            new UiRect("Status", At.Full(Name, 36, Kicks, 6)) { line.playerStatus },
            new UiRect("Kick", At.Right(-38, 0, 64, 60)) { line.kickButton },
        };
        line.kickButton.Clicked.Add(line.Kick);
        line.SetUser(member);
        return node;
    }

    public void SetUser(SquadMember member)
    {
        var social = SocialManager.Instance!;
        var isMe = member.Id == social.Account.Id;
        user = member;
        playerName.Value = Measure.Cut(Theme.Body, member.DisplayName, ((UiRect)Node).Size.X - Name - (CanKick ? Kicks : Edge), isMe ? " (You)" : "");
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

        // All are told anew whenever they come home: nobody would ever see who leads, or for whom he waits.
        playerStatus.Value = status != SocialManager.PlayerStatusCode.Online ? SocialManager.GetStatusMessage(status) : IsLeader ? Leader : ReadinessIn(status);
        ShowPresence(status);
    }

    void ShowPresence(SocialManager.PlayerStatusCode status) => (playerStatusImage.Sprite, playerStatusImage.Color) =
        status == SocialManager.PlayerStatusCode.Online ? (Sprite.Of(Icon.Person), Theme.Good) : (Sprite.Of(Icon.Clock), Theme.Gold);

    /// Who is in a raid can't be ready, and that says why.
    string ReadinessIn(SocialManager.PlayerStatusCode status) => status == SocialManager.PlayerStatusCode.InRaid ? SocialManager.GetStatusMessage(status)
        : user.IsReady ? "<color=green>I'm Ready" : "<color=red>Not Ready";
}
