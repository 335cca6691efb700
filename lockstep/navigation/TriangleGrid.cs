using System.Numerics;

namespace Draskel.Lockstep;

/// <summary>Finds the triangle at a place: a square of the grid knows all triangles that reach into it.</summary>
internal sealed class TriangleGrid
{
    /// <summary>Squares of 4 units.</summary>
    private const int CellBits = Fixed.FractionBits + 2;

    private readonly int _left;
    private readonly int _low;
    private readonly int _columns;
    private readonly int _rows;

    /// <summary>Where in <c>_triangles</c> the list of each square begins. It ends where the next square's list begins.</summary>
    private readonly int[] _starts;
    private readonly int[] _triangles;

    public TriangleGrid(MeshEdge[] edges)
    {
        if (edges.Length == 0)
        {
            (_starts, _triangles) = ([0], []);
            return;
        }

        int right = int.MinValue, high = int.MinValue;
        (_left, _low) = (int.MaxValue, int.MaxValue);
        for (var edge = 0; edge < edges.Length; edge++)
        {
            if ((edge & 3) == 3) continue;
            var point = edges[edge].From;
            (_left, _low) = (Math.Min(_left, point.X), Math.Min(_low, point.Z));
            (right, high) = (Math.Max(right, point.X), Math.Max(high, point.Z));
        }

        _columns = (right - _left >> CellBits) + 1;
        _rows = (high - _low >> CellBits) + 1;

        var cells = new List<int>[_columns * _rows];
        for (var cell = 0; cell < cells.Length; cell++) cells[cell] = [];
        for (var triangle = 0; triangle < edges.Length / 4; triangle++) Enter(cells, edges, triangle);
        _starts = new int[cells.Length + 1];
        for (var cell = 0; cell < cells.Length; cell++) _starts[cell + 1] = _starts[cell] + cells[cell].Count;
        _triangles = [.. cells.SelectMany(cell => cell)];
    }

    /// <summary>The rectangle of squares in which all triangles lie.</summary>
    public (FixedVector3 Low, FixedVector3 High) Box => (
        new GroundPoint(_left, _low).ToVector(), new GroundPoint(_left + (_columns << CellBits), _low + (_rows << CellBits)).ToVector());

    /// <summary>A triangle that holds the point, or -1.</summary>
    public int Find(GroundPoint point, NavMesh mesh, WalkableArea ground)
    {
        int column = Column(point.X), row = Row(point.Z);
        if ((uint)column >= (uint)_columns || (uint)row >= (uint)_rows) return -1;
        foreach (var triangle in Cell(column, row))
        {
            if (mesh.IsPart(triangle, ground) && mesh.IsInside(triangle, point)) return triangle;
        }

        return -1;
    }

    /// <summary>The triangle nearest to a point, or -1. <c>nearest</c>: the place in this triangle that is nearest to the point. Looks at ever larger rings of
    /// squares.</summary>
    public int FindNearest(GroundPoint point, NavMesh mesh, WalkableArea ground, out GroundPoint nearest)
    {
        nearest = point;
        var found = Find(point, mesh, ground);
        if (found >= 0 || _columns == 0) return found;

        var best = long.MaxValue;
        int middleColumn = Math.Clamp(Column(point.X), 0, _columns - 1), middleRow = Math.Clamp(Row(point.Z), 0, _rows - 1);
        for (var ring = 0; ring < Math.Max(_columns, _rows); ring++)
        {
            // Squares outside of the rings that were searched are at least this far away. If the best triangle is nearer, the search ends.
            var reached = (long)(ring - 1) << CellBits;
            if (ring > 0 && best <= reached * reached) break;
            for (var row = Math.Max(0, middleRow - ring); row <= Math.Min(_rows - 1, middleRow + ring); row++)
            {
                var isWhole = Math.Abs(row - middleRow) == ring;
                for (var column = middleColumn - ring; column <= middleColumn + ring; column += isWhole || ring == 0 ? 1 : 2 * ring)
                {
                    if ((uint)column >= (uint)_columns) continue;
                    foreach (var triangle in Cell(column, row))
                    {
                        if (!mesh.IsPart(triangle, ground)) continue;
                        var place = NearestInside(mesh.Edges, triangle, point);
                        var distance = GroundPoint.SqrDistance(point, place);
                        if (distance >= best) continue;
                        best = distance;
                        found = triangle;
                        nearest = place;
                    }
                }
            }
        }

        return found;
    }

    private int Column(int x) => x - _left >> CellBits;
    private int Row(int z) => z - _low >> CellBits;

    private ReadOnlySpan<int> Cell(int column, int row)
    {
        var cell = row * _columns + column;
        return _triangles.AsSpan(_starts[cell], _starts[cell + 1] - _starts[cell]);
    }

    private void Enter(List<int>[] cells, MeshEdge[] edges, int triangle)
    {
        var (a, b, c) = (edges[triangle * 4].From, edges[triangle * 4 + 1].From, edges[triangle * 4 + 2].From);
        int firstRow = Row(Math.Min(a.Z, Math.Min(b.Z, c.Z)) - 1), lastRow = Row(Math.Max(a.Z, Math.Max(b.Z, c.Z)) + 1);
        int firstColumn = Column(Math.Min(a.X, Math.Min(b.X, c.X)) - 1), lastColumn = Column(Math.Max(a.X, Math.Max(b.X, c.X)) + 1);
        for (var row = Math.Max(0, firstRow); row <= Math.Min(_rows - 1, lastRow); row++)
        {
            for (var column = Math.Max(0, firstColumn); column <= Math.Min(_columns - 1, lastColumn); column++)
            {
                if (!IsBeyond(a, b, column, row) && !IsBeyond(b, c, column, row) && !IsBeyond(c, a, column, row))
                    cells[row * _columns + column].Add(triangle);
            }
        }
    }

    /// <summary>Whether the whole square lies to the right of an edge, outside of the triangle.</summary>
    private bool IsBeyond(GroundPoint from, GroundPoint to, int column, int row)
    {
        // The square's corner that lies farthest to the left.
        var x = _left + (column + (to.Z < from.Z ? 1 : 0) << CellBits);
        var z = _low + (row + (to.X > from.X ? 1 : 0) << CellBits);
        return GroundPoint.Side(from, to, new GroundPoint(x, z)) < -2 * GroundPoint.Tolerance(from, to);
    }

    /// <summary>The triangle's point nearest to a point outside of it.</summary>
    private static GroundPoint NearestInside(MeshEdge[] edges, int triangle, GroundPoint point)
    {
        var best = long.MaxValue;
        var nearest = point;
        for (var edge = triangle * 4; edge < triangle * 4 + 3; edge++)
        {
            var (from, to) = (edges[edge].From, edges[MeshEdge.Next(edge)].From);
            if (GroundPoint.Side(from, to, point) > 0) continue;
            var place = NearestBetween(from, to, point);
            var distance = GroundPoint.SqrDistance(point, place);
            if (distance >= best) continue;
            best = distance;
            nearest = place;
        }

        return nearest;
    }

    private static GroundPoint NearestBetween(GroundPoint from, GroundPoint to, GroundPoint point)
    {
        long x = to.X - from.X, z = to.Z - from.Z;
        var along = x * ((long)point.X - from.X) + z * ((long)point.Z - from.Z);
        var whole = x * x + z * z;
        if (along <= 0) return from;
        if (along >= whole) return to;

        // How far along the edge the nearest point is, as a fraction with 30 bits. The error is far below the smallest unit of the result.
        var surplus = Math.Max(0, 31 - BitOperations.LeadingZeroCount((ulong)whole));
        var part = (along >> surplus << 30) / (whole >> surplus);
        return new(from.X + Scale(x), from.Z + Scale(z));

        int Scale(long way) => (int)((way * part + (1L << 29)) >> 30);
    }
}
