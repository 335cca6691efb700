using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>Shows what would happen to a held tile if the player let it go: the cells or the slot that it would take, or that it would be dropped.</summary>
sealed class DropPreview
{
    UiRect? mark, sign;
    bool fits;

    public void Show(InventoryItemView tile, in InventoryHandler.DropTarget under, ItemMove move, bool isLikely)
    {
        fits = isLikely;
        if (move.Kind == MoveKind.Dropped && under.Ground == null) ShowSign(tile);
        else sign?.Active = false;

        if (under.Slot is { } slot) Mark(slot.Rectangle, At.Full());
        else if (under.Cell is { } cell)
        {
            // Only cells inside of the grid are marked.
            var view = cell.InventoryView;
            var (columns, rows) = tile.Cells;
            var wide = Math.Min(columns, view.Columns - cell.X) * view.Cell;
            var high = Math.Min(rows, view.Rows - cell.Y) * view.Cell;
            Mark(view.Rectangle, At.TopLeft(cell.X * view.Cell + wide / 2, -cell.Y * view.Cell - high / 2, wide, high));
        }
        else mark?.Active = false;
    }

    public void Hide()
    {
        mark?.Active = false;
        sign?.Active = false;
    }

    void Mark(UiRect ground, At at)
    {
        if (!mark.Alive()) mark = new("Footprint") { HudParts.Drawing((paint, area) => Slot.DrawFootprint(paint, area, fits)) };
        if (mark!.Parent != ground) ground.Add(mark);
        mark.SetLast();
        mark.Place(at);
        mark.Active = true;
    }

    /// <summary>Shows the sign "Drop" above the held tile.</summary>
    void ShowSign(InventoryItemView tile)
    {
        if (!sign.Alive()) sign = new("Drop", At.Size(120, 44))
        {
            new Canvas { OverrideSorting = true, SortingOrder = SortingOrders.HeldTile + 1, TakesHits = false },
            new Plate(Ground.Glass) { Radius = 22 },
            new Text { Value = "Drop", Style = Theme.Caption },
        };
        var ground = tile.Node.InParents<UIScreen>()?.Node ?? tile.Node.Parent!;
        if (sign!.Parent != ground) ground.Add(sign);
        sign.Position = tile.Rectangle.Position + new Vector3(-Tile.HeldOffset, tile.CoveredSize.Y / 2 + Tile.HeldOffset + 25, 0) / 100;
        sign.Active = true;
    }
}
