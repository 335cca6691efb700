/*
 * Draws one line of experience, with age as the only clock: it drives the slide, the fade and the
 * counting number, so the caller keeps no other state for the animation.
 */
using System.Numerics;
using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;

namespace Draskel.Art;

/// <summary>The experience that the player has won for one kind of action. The line slides in and counts up, and the newest line glows.</summary>
public static class XpLine
{
    /// <summary>
    /// Step exceeds Height by 8, the gap between two lines.
    /// </summary>
    public const float Height = 60, Step = 68, Delay = .18f;

    public static void Draw(Painter paint, Rect area, int icon, TemporaryText name, int times, int points, float age, bool isLatest)
    {
        var there = Easing.OutCubic(age / MotionTimes.Panel);
        // The shift and the fade last until the method ends, so both must be set up before
        // anything is painted.
        using var slid = paint.Moved(48 * (1 - there), 0);
        using var faded = paint.Faded(there);
        paint.Fill(area, Theme.Round, isLatest ? Theme.Accent.Fade(.22f) : Theme.Ink.Fade(.55f));
        if (isLatest) paint.Stroke(area, Theme.Round, Theme.Edge, Theme.Accent.Lighter(.2f));

        var y = area.Centre.Y;
        var color = isLatest ? Theme.Accent.Lighter(.3f) : Theme.Text;
        paint.Icon(icon, Theme.MediumIcon, new Vector2(area.X + 36, y), isLatest ? color : Theme.Muted);
        // Text returns the width it drew, which puts the count 10 behind the name.
        var width = paint.Text(Theme.Body, name, new Vector2(area.X + 74, y), Theme.Text);
        if (times > 1) paint.Text(Theme.Caption, $"×{times}", new Vector2(area.X + 84 + width, y), Theme.Muted);
        paint.Text(Theme.Title, $"+{Counter.Value(0, points, age)}", new Vector2(area.Right - 20, y), color, Align.Right);
    }
}
