using Draskel.Engine.Drawing;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>Packs tiles into the smallest grid that holds them all, with about four columns for three rows. Each tile goes into the first gap that
/// fits.</summary>
public sealed class TilePacker
{
    public TilePacker((int Columns, int Rows)[] sizes)
    {
        Places = new Rect[sizes.Length];
        while (!TryPack(sizes)) Columns++;
    }

    public int Columns { get; } = 4;
    public int Rows => Columns * 3 / 4;

    /// <summary>The tiles' places, from the grid's corner, with cells of the usual size.</summary>
    public Rect[] Places { get; }

    private bool TryPack((int Columns, int Rows)[] sizes)
    {
        for (var i = 0; i < sizes.Length; i++)
        {
            if (FindGap(sizes[i].Columns, sizes[i].Rows, Places[..i]) is not { } gap) return false;
            Places[i] = gap;
        }
        return true;
    }

    private Rect? FindGap(int columns, int rows, Rect[] taken)
    {
        for (var y = 0; y + rows <= Rows; y++)
            for (var x = 0; x + columns <= Columns; x++)
            {
                var gap = new Rect(x * Slot.Cell, y * Slot.Cell, columns * Slot.Cell, rows * Slot.Cell);
                if (!Array.Exists(taken, other => other.Common(gap) is { Width: > 0, Height: > 0 })) return gap;
            }
        return null;
    }
}
