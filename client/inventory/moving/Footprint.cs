using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// Marks the cells on which a held tile would come to lie.
sealed class Footprint
{
    UiRect? mark;
    bool fits;

    public void Show(InventoryItemView tile, in InventoryHandler.Under under, bool fits)
    {
        this.fits = fits;
        if (under.Slot is { } slot) Show(slot.Rectangle, At.Full());
        else if (under.Cell is { } cell)
        {
            // What hangs over the edge isn't marked.
            var (view, size) = (cell.InventoryView, tile.CoveredSize);
            var wide = MathF.Min(size.X, (view.Columns - cell.X) * view.Cell);
            var high = MathF.Min(size.Y, (view.Rows - cell.Y) * view.Cell);
            Show(view.Rectangle, At.TopLeft(cell.X * view.Cell + wide / 2, -cell.Y * view.Cell - high / 2, wide, high));
        }
        else Hide();
    }

    public void Hide() => mark?.Active = false;

    void Show(UiRect ground, At at)
    {
        if (!mark.Alive()) mark = new("Footprint") { HudParts.Drawing((paint, area) => Slot.DrawFootprint(paint, area, fits)) };
        if (mark!.Parent != ground) ground.Add(mark);
        mark.SetLast();
        mark.Place(at);
        mark.Active = true;
    }
}
