using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>The squad on one small panel, and its free places.</summary>
public sealed class SquadWidget : Component
{
    public const float Width = 400, Height = 236;
    private const float Margin = 12, Gap = 8;

    private readonly List<SquadInfoDisplayer> _squadMembers = [];
    private readonly List<JuicyButton> _inviteButtons = [];
    private readonly Text _squadNameText = new() { Style = Theme.Label, Align = Corner.Left, Wraps = false, HitTarget = false };
    private readonly UiRect _squadMembersContainer = new("Members", At.Top(0, -146, Width - 2 * Margin, 2 * SquadInfoDisplayer.Height + Gap))
    {
        new Row { Vertical = true, Spacing = Gap },
    };

    public static UiRect Build(At at)
    {
        var widget = new SquadWidget();
        return new("Squad", at)
        {
            new Plate(PlateStyle.Glass), widget, widget._squadMembersContainer,
            new UiRect("Title", At.Full(20, 12, 84, Height - 60)) { widget._squadNameText },
            new UiRect("Friends", At.TopRight(-44, -36, 64, 48))
            {
                new JuicyButton { Icon = Icon.Users, Style = ButtonStyle.Tool, Clicked = { OnHamburgerClicked } },
            },
        };
    }

    public static void OnInviteClicked() => UIManager.Instance!.ShowPopup<SocialScreen>();
    public static void OnHamburgerClicked() => UIManager.Instance!.ShowPopup<SocialScreen>();

    protected override void OnEnabled()
    {
        SocialManager.Notices.OnSquadChanged.Subscribe(UntilDisabled, Repaint);
        Repaint();
    }

    private void Repaint()
    {
        if (SocialManager.Instance is not { } social) return;
        _squadMembersContainer.DestroyChildren();
        _squadMembers.Clear();
        _inviteButtons.Clear();
        foreach (var member in social.Squad.Members)
        {
            var line = SquadInfoDisplayer.Build(member, Width - 2 * Margin);
            _squadMembersContainer.Add(line);
            _squadMembers.Add(line.Get<SquadInfoDisplayer>()!);
        }
        for (var i = social.Squad.Members.Count; i < SocialManager.SquadSize; i++)
        {
            var invite = new JuicyButton { Caption = "Invite", Icon = Icon.Add, Style = ButtonStyle.Second, Clicked = { OnInviteClicked } };
            _squadMembersContainer.Add(new UiRect("Invite", At.Size(Width - 2 * Margin, SquadInfoDisplayer.Height)) { invite });
            _inviteButtons.Add(invite);
        }
        _squadNameText.Value = social.Squad.Current == null ? "Your Squad" : $"Your Squad ({social.Squad.Members.Count}/{SocialManager.SquadSize})";
    }
}
