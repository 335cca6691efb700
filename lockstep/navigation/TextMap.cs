namespace Draskel.Lockstep;

/// <summary>A small map drawn in letters, for tests and experiments: <c>#</c> is a wall, everything else ground of 1 by 1 unit.
/// The first line is the far side; the drawing's middle is the origin. Letters other than <c>.</c> name places.
/// A gap has to be two squares wide to let agents through, as they keep half a unit from walls and from the drawing's edge.</summary>
public sealed class TextMap
{
    /// <summary>Agents keep this far from walls.</summary>
    private static readonly Fixed Body = Fixed.Half;

    private readonly string[] _lines;
    private readonly int _width;

    public TextMap(string drawing)
    {
        _lines = drawing.Split('\n', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries);
        _width = _lines.Max(line => line.Length);

        var baker = new NavMeshBaker();
        baker.AddGround(Outline.Box(default, new FixedVector2(_width - 1, _lines.Length - 1), 0));
        foreach (var (centre, size) in Walls)
            baker.AddObstacle(Outline.Box(centre, size + new FixedVector2(2 * Body, 2 * Body), 0));
        Mesh = baker.Bake("text map");
    }

    public NavMesh Mesh { get; }

    /// <summary>Each run of <c>#</c> in a line is one wall.</summary>
    public IEnumerable<(FixedVector2 Centre, FixedVector2 Size)> Walls
    {
        get
        {
            for (var row = 0; row < _lines.Length; row++)
            {
                for (var column = 0; column < _width; column++)
                {
                    var start = column;
                    while (column < _lines[row].Length && _lines[row][column] == '#') column++;
                    if (column == start) continue;
                    var (left, right) = (CentreOf(start, row), CentreOf(column - 1, row));
                    yield return ((left + right) / 2, new FixedVector2(column - start, 1));
                }
            }
        }
    }

    /// <summary>The middle of the square that carries the letter.</summary>
    public FixedVector3 this[char place]
    {
        get
        {
            for (var row = 0; row < _lines.Length; row++)
            {
                if (_lines[row].IndexOf(place) is var column && column >= 0) return CentreOf(column, row).XOY;
            }

            throw new ArgumentException($"The map has no place '{place}'.");
        }
    }

    private FixedVector2 CentreOf(int column, int row) =>
        new(Fixed.Ratio(2 * column + 1 - _width, 2), Fixed.Ratio(_lines.Length - 1 - 2 * row, 2));
}
