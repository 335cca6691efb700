using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;

namespace Draskel.Client;

/// <summary>The player's squad mate, or the free place.</summary>
internal sealed class SquadPartnerPanel : Component
{
    private const float Breath = 2.4f;

    private readonly UiRect _free = new("Free", At.Middle(0, 51, 210, 430))
    {
        HudParts.Drawing(PaintFree),
        new Button { TakesRing = false, Clicked = { static () => UIManager.Toast("Press \"Invite\" beside a friend who is online") } },
    };
    private readonly SquadMemberPreview _mate;

    private SquadPartnerPanel(SquadMemberPreview mate) => _mate = mate;

    public static UiRect Build(At at)
    {
        var picture = SquadMemberPreview.BuildPicture();
        var place = new SquadPartnerPanel(picture.Get<SquadMemberPreview>()!);
        return new("Second place", at) { place, place._free, picture };
    }

    protected override void OnEnabled()
    {
        SocialManager.Notices.OnSquadChanged.Subscribe(UntilDisabled, Refresh);
        Refresh();
    }

    private void Refresh()
    {
        var social = SocialManager.Instance;
        _mate.SetSquadMember(social?.Squad.Members.FirstOrDefault(member => member.Id != social.Account.Id));
        _free.Active = _mate.SquadMember == null;
    }

    private static void PaintFree(Painter paint, Rect area)
    {
        var color = Theme.Muted.Lighter(.2f);
        paint.Fill(area, 60, new Ramp(Theme.White.Fade(.05f), Theme.White.Fade(.02f)));
        paint.Stroke(area, 60, Theme.Border, Theme.Muted.Fade(.35f + .25f * (.5f + .5f * MathF.Sin(Clock.Time * MathF.Tau / Breath))));
        paint.Icon(Icon.Add, 72, area.Centre - new Vector2(0, 24), color);
        paint.Text(Theme.Label, "Free place", area.Centre + new Vector2(0, 56), color, Align.Centre);
    }
}
