namespace Draskel.Lockstep;

/// <summary>Outlines laid over each other and cut, so that edges meet only at their ends.</summary>
internal sealed class PlanarGraph
{
    /// <summary>Points are rounded to a grid of 1/1024 unit: what nearly touches then touches, which keeps very thin triangles out of the mesh.</summary>
    public const int Grid = 64;

    private readonly List<GroundPoint> _points = [];
    private readonly Dictionary<GroundPoint, int> _known = [];
    private readonly List<(int Edge, long Along, int Point)> _cuts = [];
    private (int From, int To)[] _edges = [];

    public IReadOnlyList<GroundPoint> Points => _points;

    /// <summary>All edges. An edge that several outlines share is listed once.</summary>
    public IReadOnlyList<(int From, int To)> Edges => _edges;

    public static GroundPoint Snap(FixedVector2 point) => new(Round(point.X.Raw), Round(point.Y.Raw));

    public void Add(IEnumerable<GroundPoint[]> outlines)
    {
        var added =
            outlines.SelectMany(outline => outline.Select((point, i) => (Number(point), Number(outline[(i + 1) % outline.Length]))));
        _edges = [.. _edges, .. added];
    }

    /// <summary>Cuts edges where they cross. A cut moves an edge by up to one step of the grid, which may make it cross other edges. So this is repeated until
    /// nothing is left to cut.</summary>
    public void Cut()
    {
        do
        {
            _edges =
            [
                .. _edges.Select(edge => edge.From < edge.To ? edge : (edge.To, edge.From)).Distinct()
                    .OrderBy(edge => LeftOf(edge)).ThenBy(edge => edge),
            ];
            FindCuts();
            Split();
        }
        while (_cuts.Count > 0);
    }

    /// <summary>Goes from left to right, so that each edge is compared only with those that begin before its right end.</summary>
    private void FindCuts()
    {
        _cuts.Clear();
        var points = Enumerable.Range(0, _points.Count).OrderBy(point => _points[point].X)
            .Select(point => (Place: _points[point], Number: point)).ToArray();
        var edges = _edges.Select(edge => (From: _points[edge.From], To: _points[edge.To])).ToArray();
        var firstPoint = 0;
        for (var i = 0; i < edges.Length; i++)
        {
            var (from, to) = edges[i];
            var near = (long)Grid * GroundPoint.Distance(from, to);
            int left = Math.Min(from.X, to.X) - Grid, right = Math.Max(from.X, to.X) + Grid;
            int low = Math.Min(from.Z, to.Z) - Grid, high = Math.Max(from.Z, to.Z) + Grid;

            while (points[firstPoint].Place.X < left) firstPoint++;
            for (var k = firstPoint; k < points.Length && points[k].Place.X <= right; k++)
            {
                var point = points[k].Place;
                if (point.Z >= low && point.Z <= high && Math.Abs(GroundPoint.Side(from, to, point)) < near) AddCut(i, points[k].Number);
            }

            for (var k = i + 1; k < edges.Length; k++)
            {
                var (a, b) = edges[k];
                if (Math.Min(a.X, b.X) > right) break;
                if (Math.Max(a.Z, b.Z) < low || Math.Min(a.Z, b.Z) > high) continue;

                // Skips edges of which one only touches the other with an end. They are cut there by the loop over points.
                long sideA = GroundPoint.Side(from, to, a), sideB = GroundPoint.Side(from, to, b);
                if (sideA > 0 == sideB > 0 || Math.Min(Math.Abs(sideA), Math.Abs(sideB)) < near) continue;
                long sideFrom = GroundPoint.Side(a, b, from), sideTo = GroundPoint.Side(a, b, to);
                if (sideFrom > 0 == sideTo > 0 || Math.Min(Math.Abs(sideFrom), Math.Abs(sideTo)) < (long)Grid * GroundPoint.Distance(a, b))
                    continue;

                var crossing = Number(new(Between(a.X, b.X, sideA, sideB), Between(a.Z, b.Z, sideA, sideB)));
                AddCut(i, crossing);
                AddCut(k, crossing);
            }
        }
    }

    /// <summary>Notes a cut, unless the point is an end of the edge or lies beyond one.</summary>
    private void AddCut(int edge, int point)
    {
        var (from, to, place) = (_points[_edges[edge].From], _points[_edges[edge].To], _points[point]);
        var along = ((long)to.X - from.X) * ((long)place.X - from.X) + ((long)to.Z - from.Z) * ((long)place.Z - from.Z);
        if (along > 0 && along < GroundPoint.SqrDistance(from, to) && place != from && place != to) _cuts.Add((edge, along, point));
    }

    private void Split()
    {
        _cuts.Sort();
        var pieces = new List<(int, int)>(_edges.Length + _cuts.Count);
        var next = 0;
        for (var i = 0; i < _edges.Length; i++)
        {
            var from = _edges[i].From;
            for (; next < _cuts.Count && _cuts[next].Edge == i; next++)
            {
                if (_cuts[next].Point != from) pieces.Add((from, _cuts[next].Point));
                from = _cuts[next].Point;
            }

            pieces.Add((from, _edges[i].To));
        }

        _edges = [.. pieces];
    }

    private int LeftOf((int From, int To) edge) => Math.Min(_points[edge.From].X, _points[edge.To].X);

    private int Number(GroundPoint point)
    {
        if (!_known.TryGetValue(point, out var number))
        {
            _known.Add(point, number = _points.Count);
            _points.Add(point);
        }

        return number;
    }

    private static int Between(int start, int end, long sideOfStart, long sideOfEnd) =>
        Round(start + (long)((Int128)((long)end - start) * sideOfStart / (sideOfStart - sideOfEnd)));

    private static int Round(long raw) => (int)((raw + Grid / 2) & -Grid);
}
