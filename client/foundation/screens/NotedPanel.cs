using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// A panel whose heading has a note on the right, such as how full a bag is.
public static class NotedPanel
{
    /// From the panel's top to its first row.
    public const float Top = 80;

    public static UiRect Build(string title, string note, At at) => new(title, at)
    {
        new Plate(),
        new UiRect("Title", At.Full(20, 8, 24, at.SizeDelta.Y - 68))
        {
            HudParts.Drawing((paint, area) =>
            {
                Heading.Draw(paint, new(area.X, area.Centre.Y), title);
                paint.Text(Theme.Label, note, new(area.Right, area.Centre.Y + 4), Theme.Muted.Lighter(.15f), Align.Right);
            }),
        },
    };
}
