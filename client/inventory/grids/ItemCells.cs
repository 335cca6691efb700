using Draskel.Engine.Drawing;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// A grid for items, with cells of any size: what is written on the tiles stays as large as everywhere.
public static class ItemCells
{
    /// Left, top: of the grid in its panel. Each item is one of Item or Covered.
    public static UiRect Build(float left, float top, int columns, int rows, float cell, params ReadOnlySpan<UiRect> items)
    {
        var (width, height) = (columns * cell, rows * cell);
        var grid = new UiRect("Cells", At.TopLeft(left + width / 2, -top - height / 2, width, height))
        {
            new Painted((paint, area) => PaintSlots(paint, area, columns, rows, cell)),
        };
        foreach (var item in items) grid.Add(item);
        return grid;
    }

    /// X and y count cells from the top left; then its size in cells.
    public static UiRect Item(ItemLook look, float cell, int x, int y, int columns = 1, int rows = 1, bool chosen = false) =>
        new(look.Picture, Place(cell, x, y, columns, rows)) { new ItemTile { Look = look, Chosen = chosen } };

    /// One that waits to be searched for.
    public static UiRect Covered(float cell, int x, int y, int columns = 1, int rows = 1) =>
        new("Covered", Place(cell, x, y, columns, rows)) { new ItemTile { Searched = 0 } };

    static At Place(float cell, int x, int y, int columns, int rows) =>
        At.TopLeft((x + columns / 2f) * cell, -(y + rows / 2f) * cell, columns * cell, rows * cell);

    static void PaintSlots(Painter paint, Rect area, int columns, int rows, float cell)
    {
        for (var i = 0; i < columns * rows; i++)
            Slot.Draw(paint, new(area.X + i % columns * cell, area.Y + i / columns * cell, cell, cell));
    }
}
