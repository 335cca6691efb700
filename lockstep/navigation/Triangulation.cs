namespace Draskel.Lockstep;

/// <summary>A constrained Delaunay triangulation: it connects all points of a graph by triangles that are as even as the graph's edges allow. It calculates
/// without rounding errors.</summary>
internal sealed class Triangulation
{
    /// <summary>How many corners the very large square has that contains all other points. These corners are the first entries of <c>_points</c>.</summary>
    private const int FrameCorners = 4;
    private const int Far = 1 << 27;

    private readonly List<GroundPoint> _points = [new(-Far, -Far), new(Far, -Far), new(Far, Far), new(-Far, Far)];

    // The corners of all triangles: three entries for each, counter-clockwise. Edge k leads from entry k to the next corner of the same triangle.
    private readonly List<int> _corners = [0, 1, 2, 0, 2, 3];
    private readonly List<int> _neighbours = [-1, -1, 1, 0, -1, -1];
    private readonly List<bool> _isKept = [false, false, false, false, false, false];

    /// <summary>For each point, one of the triangles that have it as a corner.</summary>
    private readonly List<int> _at = [0, 0, 0, 1];
    private readonly Stack<(int A, int B)> _doubtful = [];
    private int _last;

    public Triangulation(PlanarGraph network)
    {
        foreach (var point in network.Points) Insert(point);
        foreach (var (from, to) in network.Edges) Force(from + FrameCorners, to + FrameCorners);
        FlipAllUntilEven();
    }

    public int Count => _corners.Count / 3;

    public (GroundPoint A, GroundPoint B, GroundPoint C) this[int triangle] =>
        (_points[_corners[triangle * 3]], _points[_corners[triangle * 3 + 1]], _points[_corners[triangle * 3 + 2]]);

    private static int After(int edge) => edge % 3 == 2 ? edge - 2 : edge + 1;
    private static int Before(int edge) => edge % 3 == 0 ? edge + 2 : edge - 1;

    private void Insert(GroundPoint point)
    {
        var triangle = Find(point);
        var (a, b, c) = (_corners[triangle * 3], _corners[triangle * 3 + 1], _corners[triangle * 3 + 2]);
        var (ab, bc, ca) = (_neighbours[triangle * 3], _neighbours[triangle * 3 + 1], _neighbours[triangle * 3 + 2]);
        var number = _points.Count;
        var second = Count;
        var third = second + 1;
        _points.Add(point);
        _at.Add(triangle);
        for (var i = 0; i < 6; i++)
        {
            _corners.Add(0);
            _neighbours.Add(0);
            _isKept.Add(false);
        }

        Write(triangle, a, b, number, ab, second, third);
        Write(second, b, c, number, bc, third, triangle);
        Write(third, c, a, number, ca, triangle, second);
        FlipUntilEven(triangle);
        FlipUntilEven(second);
        FlipUntilEven(third);
        _last = triangle;
    }

    /// <summary>Makes the triangles at a new point more even. The new point is the third corner of <c>triangle</c>. If the circle around the triangle contains
    /// the far corner of the neighbour opposite to the new point, this flips the edge between the two, and goes on with both triangles.</summary>
    private void FlipUntilEven(int triangle)
    {
        var neighbour = _neighbours[triangle * 3];
        if (neighbour < 0) return;
        var (a, b, point) = this[triangle];
        // Flips the edge in any case if the new point lies on it, since the triangle has no area then.
        if (GroundPoint.Side(a, b, point) != 0 && !IsInCircle(a, b, point, _points[Opposite(triangle * 3)])) return;
        Flip(triangle * 3);
        FlipUntilEven(triangle);
        FlipUntilEven(neighbour);
    }

    private int Find(GroundPoint point)
    {
        var triangle = _last;
        while (true)
        {
            var edge = triangle * 3;
            while (edge < triangle * 3 + 3 && GroundPoint.Side(_points[_corners[edge]], _points[_corners[After(edge)]], point) >= 0) edge++;
            if (edge == triangle * 3 + 3) return triangle;
            triangle = _neighbours[edge];
        }
    }

    /// <summary>Makes sure that an edge connects two points, by flipping the edges between them.</summary>
    private void Force(int from, int to)
    {
        var crossing = new Queue<(int A, int B)>();
        if (FindCrossing(from, to, crossing) is var joined && joined >= 0)
        {
            Keep(joined);
            return;
        }

        while (crossing.TryDequeue(out var pair))
        {
            var edge = FindEdge(pair.A, pair.B);
            var (a, b) = (_points[pair.A], _points[pair.B]);
            int c = _corners[Before(edge)], d = Opposite(edge);
            // Postpones an edge that can't be flipped yet: it has to be the diagonal of a convex quadrilateral. Flipping other edges makes it one.
            if (GroundPoint.Side(_points[c], _points[d], a) * (Int128)GroundPoint.Side(_points[c], _points[d], b) >= 0)
            {
                crossing.Enqueue(pair);
                continue;
            }

            Flip(edge);
            if (IsCrossing(c, d, from, to)) crossing.Enqueue((c, d));
        }

        Keep(FindEdge(from, to));
    }

    /// <summary>Collects the edges that cross the line between two points, and returns -1. If an edge already connects the points, returns that edge.</summary>
    private int FindCrossing(int from, int to, Queue<(int A, int B)> crossing)
    {
        var edge = FirstEdge(from);
        while (true)
        {
            if (_corners[After(edge)] == to) return edge;
            if (IsCrossing(_corners[After(edge)], _corners[Before(edge)], from, to)) break;
            edge = _neighbours[Before(edge)] * 3 + IndexOf(_neighbours[Before(edge)], from);
        }

        edge = After(edge);
        while (true)
        {
            crossing.Enqueue((_corners[edge], _corners[After(edge)]));
            var twin = Twin(edge);
            if (_corners[Before(twin)] == to) return -1;
            edge = IsCrossing(_corners[After(twin)], _corners[Before(twin)], from, to) ? After(twin) : Before(twin);
        }
    }

    private bool IsCrossing(int a, int b, int from, int to)
    {
        if (a == from || a == to || b == from || b == to) return false;
        var (start, end) = (_points[from], _points[to]);
        long sideA = GroundPoint.Side(start, end, _points[a]), sideB = GroundPoint.Side(start, end, _points[b]);
        if (sideA > 0 == sideB > 0) return false;
        return GroundPoint.Side(_points[a], _points[b], start) > 0 != GroundPoint.Side(_points[a], _points[b], end) > 0;
    }

    private void Keep(int edge)
    {
        _isKept[edge] = true;
        if (_neighbours[edge] >= 0) _isKept[Twin(edge)] = true;
    }

    /// <summary>Forcing edges has left long, thin triangles. This flips every other edge whose flip makes the triangles beside it more even.</summary>
    private void FlipAllUntilEven()
    {
        for (var edge = 0; edge < _corners.Count; edge++) _doubtful.Push((_corners[edge], _corners[After(edge)]));
        while (_doubtful.TryPop(out var pair))
        {
            var edge = FindEdge(pair.A, pair.B);
            if (edge < 0 || _isKept[edge] || _neighbours[edge] < 0) continue;
            var triangle = edge / 3;
            var neighbour = _neighbours[edge];
            var (a, b, c) = this[triangle];
            if (!IsInCircle(a, b, c, _points[Opposite(edge)])) continue;
            Flip(edge);
            foreach (var changed in (ReadOnlySpan<int>)[triangle, neighbour])
            {
                for (var side = changed * 3; side < changed * 3 + 3; side++) _doubtful.Push((_corners[side], _corners[After(side)]));
            }
        }
    }

    /// <summary>Replaces the edge between two triangles by the one between their other corners.</summary>
    private void Flip(int edge)
    {
        var twin = Twin(edge);
        var (triangle, neighbour) = (edge / 3, twin / 3);
        int a = _corners[edge], b = _corners[After(edge)], c = _corners[Before(edge)], d = _corners[Before(twin)];
        int bc = _neighbours[After(edge)], ca = _neighbours[Before(edge)], ad = _neighbours[After(twin)], db = _neighbours[Before(twin)];
        bool keepBc = _isKept[After(edge)], keepCa = _isKept[Before(edge)], keepAd = _isKept[After(twin)], keepDb = _isKept[Before(twin)];

        Write(triangle, a, d, c, ad, neighbour, ca);
        Write(neighbour, d, b, c, db, bc, triangle);
        (_isKept[triangle * 3], _isKept[triangle * 3 + 1], _isKept[triangle * 3 + 2]) = (keepAd, false, keepCa);
        (_isKept[neighbour * 3], _isKept[neighbour * 3 + 1], _isKept[neighbour * 3 + 2]) = (keepDb, keepBc, false);
    }

    private void Write(int triangle, int a, int b, int c, int ab, int bc, int ca)
    {
        var edge = triangle * 3;
        (_corners[edge], _corners[edge + 1], _corners[edge + 2]) = (a, b, c);
        (_neighbours[edge], _neighbours[edge + 1], _neighbours[edge + 2]) = (ab, bc, ca);
        (_at[a], _at[b], _at[c]) = (triangle, triangle, triangle);
        SetNeighbour(ab, b, triangle);
        SetNeighbour(bc, c, triangle);
        SetNeighbour(ca, a, triangle);
    }

    /// <summary>Notes that <c>triangle</c> lies beside <c>neighbour</c>, across the neighbour's edge that begins at <c>corner</c>.</summary>
    private void SetNeighbour(int neighbour, int corner, int triangle)
    {
        if (neighbour < 0) return;
        var index = IndexOf(neighbour, corner);
        if (index >= 0) _neighbours[neighbour * 3 + index] = triangle;
    }

    private int IndexOf(int triangle, int corner)
    {
        for (var i = 0; i < 3; i++)
        {
            if (_corners[triangle * 3 + i] == corner) return i;
        }

        return -1;
    }

    private int FirstEdge(int from) => _at[from] * 3 + IndexOf(_at[from], from);

    /// <summary>The edge from one point to another, or -1.</summary>
    private int FindEdge(int from, int to)
    {
        // Searches from the other point if `from` is a corner of the large square: the triangles around such a corner don't form a full circle.
        if (from < FrameCorners)
        {
            var other = to < FrameCorners ? -1 : FindEdge(to, from);
            return other < 0 ? -1 : Twin(other);
        }

        var first = FirstEdge(from);
        var edge = first;
        do
        {
            if (_corners[After(edge)] == to) return edge;
            var next = _neighbours[Before(edge)];
            edge = next * 3 + IndexOf(next, from);
        }
        while (edge != first);

        return -1;
    }

    /// <summary>The same edge, seen from the neighbour.</summary>
    private int Twin(int edge) => _neighbours[edge] * 3 + IndexOf(_neighbours[edge], _corners[After(edge)]);

    /// <summary>The neighbour's corner that isn't on the edge.</summary>
    private int Opposite(int edge) => _corners[Before(Twin(edge))];

    private static bool IsInCircle(GroundPoint a, GroundPoint b, GroundPoint c, GroundPoint point)
    {
        return Part(a, b, c) + Part(b, c, a) + Part(c, a, b) > 0;

        Int128 Part(GroundPoint lifted, GroundPoint next, GroundPoint last) =>
            (Int128)GroundPoint.SqrDistance(point, lifted) * GroundPoint.Side(point, next, last);
    }
}
