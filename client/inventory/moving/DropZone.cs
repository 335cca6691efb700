using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>An area on the screen. Items that the player drops on it fall to the ground in the raid.</summary>
public sealed class DropZone : Graphic
{
    protected override void Paint(Painter paint, Rect cell)
    {
        var area = cell.Inset(Slot.Gap);
        var size = cell.Height / Slot.Cell;
        paint.Field(area);
        paint.Stroke(area, Theme.Round, Theme.Border, Theme.Muted.Fade(.5f));
        paint.Icon(Icon.Trash, Theme.LargeIcon * size, area.Centre - new Vector2(0, 18 * size), Theme.Muted.Lighter(.1f));
        paint.Text(Theme.Caption, "Drop", area.Centre + new Vector2(0, 38 * size), Theme.Muted.Lighter(.2f), Align.Centre);
    }
}
