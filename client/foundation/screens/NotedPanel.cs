using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>A panel whose heading has a note on the right, such as how full a bag is.</summary>
public static class NotedPanel
{
    /// <summary>From the panel's top to its first row.</summary>
    public const float Top = 80;

    public static UiRect Build(string title, string note, At at) =>
        new(title, at) { new CustomGraphic((paint, area) => Draw(paint, area, title, note)) };

    public static void Draw(Painter paint, Rect area, string title, string note)
    {
        paint.Panel(area);
        Heading.Draw(paint, new(area.X + 20, area.Y + 38), title);
        paint.Text(Theme.Label, note, new(area.Right - 24, area.Y + 42), Theme.Muted.Lighter(.15f), Align.Right);
    }
}
