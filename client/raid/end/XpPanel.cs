using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>The experience of a raid after it was counted: line by line, the sum of all lines, and the level to which it leads.</summary>
public sealed class XpPanel
{
    public const float Width = 640, Height = 812;

    /// <summary>How many seconds after its start a line has surely come to rest.</summary>
    private const float AtRest = 10;

    public required (string Name, int Icon, int Times, int Xp)[] Lines { get; init; }
    public required int Sum { get; init; }
    public required int Level { get; init; }

    /// <summary>The experience within the level: before the raid, now, and what the level takes.</summary>
    public required int Before { get; init; }
    public required int After { get; init; }
    public required int Whole { get; init; }

    /// <summary>The next reward, and when it comes.</summary>
    public required (string When, string What) Next { get; init; }

    public UiRect Dress(At at)
    {
        var panel = NotedPanel.Build("Experience", "", at);
        panel.Add(new UiRect("Lines", At.Full(24, NotedPanel.Top + Slot.Gap, 24, 24)) { HudParts.Drawing(Paint) });
        return panel;
    }

    private void Paint(Painter paint, Rect area)
    {
        for (var i = 0; i < Lines.Length; i++)
        {
            var line = Lines[i];
            var row = area with { Y = area.Y + i * XpLine.Step, Height = XpLine.Height };
            XpLine.Draw(paint, row, line.Icon, line.Name, line.Times, line.Xp, AtRest, isLatest: i == Lines.Length - 1);
        }
        var y = area.Bottom - 250;
        var width = paint.Text(Theme.Display, $"+{Sum:N0}", new(area.X, y), Theme.Text);
        paint.Text(Theme.Label, "XP", new(area.X + 16 + width, y + 11), Theme.Muted.Lighter(.1f));
        LevelBar.Draw(paint, new(area.X, area.Bottom - 188, area.Width, LevelBar.Height), Level, Before, After, Whole);
        PaintNext(paint, new(area.X, area.Bottom - 84, area.Width, 84));
    }

    private void PaintNext(Painter paint, Rect area)
    {
        paint.Field(area);
        paint.Icon(Icon.Gift, Theme.MediumIcon, new(area.X + 40, area.Centre.Y), Theme.Accent.Lighter(.2f));
        paint.Text(Theme.Caption, Next.When, new(area.X + 80, area.Y + 26), Theme.Muted.Lighter(.15f));
        paint.Text(Theme.Body, Next.What, new(area.X + 80, area.Y + 57), Theme.Text);
    }
}
