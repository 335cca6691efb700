using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// A mission that is followed, under the player's level. Once done it turns green, and a press collects what it pays.
public sealed class MissionRow : Component
{
    public const float Width = 400, Height = 80, Step = 88;

    public Text Title { get; } = HudParts.Label(Theme.Caption);
    public Button Collect { get; } = new();
    public int Progress { get; set; }
    public int Goal { get; set; } = 1;

    /// In gold.
    public int Reward { get; set; }

    bool IsDone => Progress >= Goal;

    public UiRect Dress(At at)
    {
        Title.Align = Corner.Left;
        return new("Mission", at) { this, HudParts.Drawing(Paint), Collect, new UiRect("Title", At.Full(76, 10, 20, 38)) { Title } };
    }

    void Paint(Painter paint, Rect area)
    {
        var disc = new Vector2(area.X + 40, area.Centre.Y);
        paint.Glass(area);
        if (IsDone) PaintDone(paint, area, disc);
        else PaintProgress(paint, area, disc);
    }

    void PaintProgress(Painter paint, Rect area, Vector2 disc)
    {
        paint.Icon(Icon.Crosshairs, Theme.MediumIcon, disc, Theme.Accent.Lighter(.2f));
        if (Goal == 1) return;
        var end = new Vector2(area.Right - 20, area.Y + 26);
        paint.Text(Theme.Caption, $"{Progress} / {Goal}", end, Theme.Muted.Lighter(.2f), Align.Right);
        Bar.Draw(paint, new(area.X + 74, area.Y + 48, area.Width - 92, 16), Progress / (float)Goal, Theme.Own);
    }

    void PaintDone(Painter paint, Rect area, Vector2 disc)
    {
        paint.Fill(area, Theme.Round, new Ramp(Theme.Good.Fade(.30f), Theme.Good.Fade(.12f)));
        paint.Stroke(area, Theme.Round, Theme.Border, Theme.Good);
        paint.Disc(disc, 22, Theme.Good);
        paint.Icon(Icon.Check, Theme.SmallIcon, disc, Theme.Ink);
        paint.Text(Theme.Caption, "Click to collect", new(area.X + 76, area.Y + 56), Theme.Good.Lighter(.45f));
        if (Reward == 0) return;
        var end = new Vector2(area.Right - 20, area.Centre.Y);
        var width = paint.Text(Theme.Label, $"+{Reward}", end, Theme.Gold.Lighter(.2f), Align.Right);
        paint.Icon(Icon.Coins, Theme.SmallIcon, end - new Vector2(width + 18, 0), Theme.Gold);
    }
}
