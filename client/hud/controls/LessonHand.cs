using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;

namespace Draskel.Client;

/// The hand that taps on what a new player should try. Hidden until a lesson shows it.
static class LessonHand
{
    public static UiRect Build(At at)
    {
        var hand = new UiRect("Lesson hand", at) { new Painted(Paint) { HitTarget = false } };
        hand.Active = false;
        return hand;
    }

    static void Paint(Painter paint, Rect area)
    {
        var centre = area.Centre + new Vector2(0, 8 * MathF.Sin(6 * Clock.Time));
        paint.Icon(Icon.Pointing, area.Height, centre + new Vector2(2, 4), Theme.Shade.Fade(.7f));
        paint.Icon(Icon.Pointing, area.Height, centre, Theme.Text);
    }
}
