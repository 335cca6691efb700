using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// The experience of a raid: line by line, their sum, and the level to which it leads.
public sealed class XpPanel : Component
{
    public readonly record struct Line(string Name, int Icon, int Points, int Times = 1);

    public const float Width = 640, Height = 812;

    public required Line[] Lines { get; init; }
    public required int Level { get; init; }

    /// Within the level: what the player had before, what he has now, and what it takes.
    public required int Before { get; init; }
    public required int After { get; init; }
    public required int Whole { get; init; }

    /// What to play for, and when it comes.
    public required (string When, string What) Next { get; init; }

    /// Seconds since the first line came.
    public float Age { get; set; }

    public UiRect Dress(At at)
    {
        var panel = NotedPanel.Build("Experience", "", at);
        panel.Add(this);
        panel.Add(new UiRect("Lines", At.Full(24, NotedPanel.Top + Slot.Gap, 24, 24)) { HudParts.Drawing(Paint) });
        return panel;
    }

    protected override void OnFrame() => Age += Clock.Delta;

    void Paint(Painter paint, Rect area)
    {
        var sum = 0;
        for (var i = 0; i < Lines.Length; i++)
        {
            var (line, age, row) = (Lines[i], Age - i * XpLine.Delay, area with { Y = area.Y + i * XpLine.Step, Height = XpLine.Height });
            XpLine.Draw(paint, row, line.Icon, line.Name, line.Times, line.Points, age, isLatest: i == Lines.Length - 1);
            sum += Counter.Value(0, line.Points, age);
        }
        var y = area.Bottom - 250;
        var width = paint.Text(Theme.Display, $"+{sum:N0}", new(area.X, y), Theme.Text);
        paint.Text(Theme.Label, "XP", new(area.X + 16 + width, y + 11), Theme.Muted.Lighter(.1f));
        LevelBar.Draw(paint, new(area.X, area.Bottom - 188, area.Width, LevelBar.Height), Level, Before, Math.Min(Before + sum, After), Whole);
        PaintNext(paint, new(area.X, area.Bottom - 84, area.Width, 84));
    }

    void PaintNext(Painter paint, Rect area)
    {
        paint.Field(area);
        paint.Icon(Icon.Gift, Theme.MediumIcon, new(area.X + 40, area.Centre.Y), Theme.Accent.Lighter(.2f));
        paint.Text(Theme.Caption, Next.When, new(area.X + 80, area.Y + 26), Theme.Muted.Lighter(.15f));
        paint.Text(Theme.Body, Next.What, new(area.X + 80, area.Y + 57), Theme.Text);
    }
}
