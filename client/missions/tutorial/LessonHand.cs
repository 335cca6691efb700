using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// The hand that taps on what a new player should try. Hidden until a lesson shows it.
static class LessonHand
{
    public static UiRect Build(At at) => new UiRect("Lesson hand", at)
    {
        new PointingMark(),
        HudParts.Drawing(static (paint, area) => PointingHand.Draw(paint, area.Centre + PointingHand.Fingertip, Clock.Time)),
    }.Inactive();
}
