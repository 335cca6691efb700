/*
 * Paints the squad's second place: the other member's name and icon, or a plus sign with a pulsing
 * outline while the player is alone.
 */
using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;

namespace Draskel.Client;

/// Who plays with the player, or that somebody still could.
static class SecondPlace
{
    const float Breath = 2.4f;

    public static void Draw(Painter paint, Rect area)
    {
        if (SocialManager.Instance is not { } social) return;
        SquadMember? other = null;
        // Skips the player himself; if several others were listed, the last one would be shown.
        foreach (var member in social.SquadMembers)
            if (member.Id != social.Account.Id) other = member;

        // The sine is mapped from -1..1 to 0..1, so the outline fades between .35 and .6, once per
        // Breath.
        var glow = other == null ? Theme.Muted.Fade(.35f + .25f * (.5f + .5f * MathF.Sin(Clock.Time * MathF.Tau / Breath))) : Theme.Own;
        paint.Fill(area, 60, new Ramp(Theme.White.Fade(.05f), Theme.White.Fade(.02f)));
        paint.Stroke(area, 60, Theme.Border, glow);
        paint.Icon(other == null ? Icon.Add : Icon.Person, 72, area.Centre - new Vector2(0, 24), other == null ? Theme.Muted.Lighter(.2f) : Theme.Own);
        var name = other?.DisplayName ?? "Free place";
        var place = area.Centre + new Vector2(0, 56);
        // Shrinks only names that are too wide: with 224 of room, a name 400 wide is scaled by
        // (224 - 24) / 400 = .5.
        using var fitted = paint.Scaled(place, MathF.Min(1, (area.Width - 24) / paint.Width(Theme.Label, name)));
        paint.Text(Theme.Label, name, place, other == null ? Theme.Muted.Lighter(.2f) : Theme.Text, Align.Centre);
    }
}
