namespace Draskel.Client;

/// <summary>The hand that taps on what a new player should try. Hidden until a lesson shows it.</summary>
internal static class LessonHand
{
    /// <summary><c>forThumbs</c>: the hand is only shown on a touch screen, since a mouse does something else there.</summary>
    public static UiRect Build(At at, bool forThumbs = false) => new UiRect("Lesson hand", at)
    {
        new PointingMark(),
        HudParts.Drawing((paint, area) =>
        {
            if (!forThumbs || Fingers.IsTouch) PointingHand.Draw(paint, area.Centre + PointingHand.Fingertip, Clock.Time);
        }),
    }.Inactive();
}
