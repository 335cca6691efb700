using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// Comes from above in a raid when a mission is half done, and when it is done.
public sealed class MissionPopup : Component
{
    public const float Width = 520, Height = 96;
    const float Comes = .5f, Fills = .5f, FromAbove = 200;

    int before, progress, goal = 1;
    float filledAt;

    public Text Title { get; } = HudParts.Label(Theme.Body);

    public UiRect Dress(At at)
    {
        Title.Align = Corner.Left;
        return new("Mission popup", at) { this, HudParts.Drawing(Paint), new UiRect("Title", At.Full(96, 10, 140, 46)) { Title } };
    }

    public void Show(string title, int before, int progress, int goal)
    {
        (Title.Value, this.before, this.progress, this.goal, filledAt) = (title, before, progress, goal, Clock.Time + Comes);
        var rect = (UiRect)Node;
        Tweens.Kill(rect);
        rect.Anchored(rect.Anchored, Comes).Ease(Ease.OutBack).From(rect.Anchored + new Vector2(0, FromAbove));
    }

    void Paint(Painter paint, Rect area)
    {
        var way = Easing.OutCubic(Easing.Share(Clock.Time, filledAt, Fills));
        paint.HighShadow(area, Theme.Wide);
        paint.Glass(area, Theme.Wide);
        PaintDisc(paint, new(area.X + 48, area.Centre.Y), isDone: progress >= goal && way == 1);

        var shown = before + (progress - before) * way;
        paint.Text(Theme.Label, $"{(int)shown} / {goal}", new(area.Right - 24, area.Y + 32), Theme.Text, Align.Right);
        Bar.Draw(paint, new(area.X + 94, area.Y + 56, area.Width - 118, 20), shown / goal, Theme.Own);
    }

    static void PaintDisc(Painter paint, Vector2 disc, bool isDone)
    {
        paint.Disc(disc, 32, isDone ? Theme.Good : new Ramp(Theme.Accent.Lighter(.15f), Theme.Accent));
        paint.LitEdge(Rect.Around(disc, 64), 32, .5f, 0);
        paint.Icon(isDone ? Icon.Check : Icon.Crosshairs, Theme.MediumIcon, disc, Theme.OnAccent);
    }
}
