using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>Shows what would happen to a held tile if the player let it go: the cells or the slot that it would take, or that it would be dropped.</summary>
internal sealed class DropPreview
{
    private UiRect? _mark, _sign;
    private bool _fits;

    public void Show(InventoryItemView tile, in InventoryHandler.DropTarget under, ItemMoveResult move, bool isLikely)
    {
        _fits = isLikely;
        if (move.Kind == MoveKind.Dropped && under.Ground == null) ShowSign(tile);
        else _sign?.Active = false;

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
        else _mark?.Active = false;
    }

    public void Hide()
    {
        _mark?.Active = false;
        _sign?.Active = false;
    }

    private void Mark(UiRect ground, At at)
    {
        if (!_mark.Alive()) _mark = new("Footprint") { HudParts.Drawing((paint, area) => Slot.DrawFootprint(paint, area, _fits)) };
        if (_mark!.Parent != ground) ground.Add(_mark);
        _mark.SetLast();
        _mark.Place(at);
        _mark.Active = true;
    }

    /// <summary>Shows the sign "Drop" above the held tile.</summary>
    private void ShowSign(InventoryItemView tile)
    {
        if (!_sign.Alive()) _sign = new("Drop", At.Size(120, 44))
        {
            new Canvas { OverrideSorting = true, SortingOrder = SortingOrders.HeldTile + 1, TakesHits = false },
            new Plate(PlateStyle.Glass) { Radius = 22 },
            new Text { Value = "Drop", Style = Theme.Caption },
        };
        var ground = tile.Node.InParents<UIScreen>()?.Node ?? tile.Node.Parent!;
        if (_sign!.Parent != ground) ground.Add(_sign);
        _sign.Position = tile.Rectangle.Position + new Vector3(-Tile.HeldOffset, tile.CoveredSize.Y / 2 + Tile.HeldOffset + 25, 0) / 100;
        _sign.Active = true;
    }
}
