using System.Numerics;
using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;

namespace Draskel.Art;

/// <summary>A line of the kill feed: the winner, his weapon and the loser.</summary>
public static class KillFeedRow
{
    public const float Height = 38;

    /// <summary><c>own</c>: the player himself is the winner. The line gets a teal edge.</summary>
    public static void Draw(Painter paint, Vector2 topRight, string winner, int weapon, string loser, bool own)
    {
        const float padding = 14, iconRoom = 44, room = 260;
        winner = TextMeasure.Cut(Theme.Caption, winner, room);
        loser = TextMeasure.Cut(Theme.Caption, loser, room);
        float first = paint.Width(Theme.Caption, winner), width = first + iconRoom + paint.Width(Theme.Caption, loser) + 2 * padding;
        var area = new Rect(topRight.X - width, topRight.Y, width, Height);
        paint.Fill(area, 8, Theme.Ink.Fade(.8f));
        if (own) paint.Stroke(area, 8, Theme.Edge, Theme.Own.Fade(.8f));

        var pen = new Vector2(area.X + padding, area.Centre.Y);
        paint.Text(Theme.Caption, winner, pen, own ? Theme.Own : Theme.Text);
        paint.Icon(weapon, Theme.SmallIcon, pen + new Vector2(first + iconRoom / 2, 0), Theme.Danger.Lighter(.2f));
        paint.Text(Theme.Caption, loser, pen + new Vector2(first + iconRoom, 0), Theme.Muted.Lighter(.3f));
    }
}
