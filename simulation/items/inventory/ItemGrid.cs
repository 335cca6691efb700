using System.Buffers;

namespace Draskel.Simulation;

/// <summary>Which cells of a grid are taken. It is made for a single question about the grid, and knows positions but no items. So it serves the backpacks and
/// containers of a raid as well as the stash.</summary>
public readonly ref struct ItemGrid
{
    public const int Nothing = -1;

    private readonly int[] _cells;

    /// <summary><c>totalSlots</c> cells can be used, counted row by row: the last row may be short.</summary>
    public ItemGrid(int width, int height, int totalSlots)
    {
        (Width, Height, TotalSlots) = (width, height, totalSlots);
        _cells = ArrayPool<int>.Shared.Rent(Math.Max(width * height, 1));
        Array.Fill(_cells, Nothing, 0, width * height);
    }

    public int Width { get; }
    public int Height { get; }
    public int TotalSlots { get; }

    /// <summary>The number under which the item on a cell was laid down, or <c>Nothing</c>.</summary>
    public int this[int x, int y] => _cells[(y * Width) + x];

    public void Lay(int number, int x, int y, int width, int height)
    {
        for (var row = y; row < y + height; row++) Array.Fill(_cells, number, (row * Width) + x, width);
    }

    public bool IsInside(int x, int y, int width, int height) => x >= 0 && y >= 0 && x <= Width - width && y <= Height - height;

    /// <summary>Whether something of this size can lie here: all its cells can be used, and hold nothing but the two items that may be ignored.</summary>
    public bool IsFree(int x, int y, int width, int height, int own = Nothing, int ignored = Nothing)
    {
        for (var row = y; row < y + height; row++)
        {
            for (var column = x; column < x + width; column++)
            {
                var number = this[column, row];
                var isTaken = number == Nothing ? (row * Width) + column >= TotalSlots : number != own && number != ignored;
                if (isTaken) return false;
            }
        }

        return true;
    }

    /// <summary>Finds the first free place for something of this size, row by row from the upper left. False: there is none.</summary>
    public bool TryFind(int width, int height, out int x, out int y, int own = Nothing, int ignored = Nothing)
    {
        for (y = 0; y < Height; y++)
        {
            for (x = 0; x < Width; x++)
            {
                if (IsInside(x, y, width, height) && IsFree(x, y, width, height, own, ignored)) return true;
            }
        }

        (x, y) = (-1, -1);
        return false;
    }

    public int CountTaken()
    {
        var taken = 0;
        foreach (var number in _cells.AsSpan(0, Width * Height)) taken += number == Nothing ? 0 : 1;
        return taken;
    }

    /// <summary>Returns the array of cells to its pool. A <c>using</c> statement calls this.</summary>
    public void Dispose() => ArrayPool<int>.Shared.Return(_cells);
}
