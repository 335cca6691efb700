/*
 * Collects outlines as edges between numbered points and splits these until they share nothing but
 * end points. Add every outline first, then call Cut, and read Points and Edges after that. Cut
 * takes the edges in turn: FindCuts fills the shared list _cuts for one edge, and Cut turns that
 * list into shorter pieces. Points are only ever appended, so a number stays valid, but Cut
 * replaces the list of edges.
 */
namespace Draskel.Lockstep;

/// Outlines laid over each other and cut, so that edges meet only at their ends.
internal sealed class EdgeNetwork
{
    /// Points lie on a grid of 1/1024 unit: what nearly touches touches, which keeps needles out of the mesh.
    public const int Grid = 64;

    private readonly List<GroundPoint> _points = [];
    private readonly Dictionary<GroundPoint, int> _known = [];
    private readonly List<(long Along, int Point)> _cuts = [];
    private List<(int From, int To)> _edges = [];

    public IReadOnlyList<GroundPoint> Points => _points;

    /// Each edge once.
    public IReadOnlyList<(int From, int To)> Edges => _edges;

    /// <summary>
    /// Add doesn't round, so outlines have to pass through here first to lie on the grid.
    /// </summary>
    public static GroundPoint Snap(FixedVector2 point) => new(Round(point.X.Raw), Round(point.Y.Raw));

    public void Add(GroundPoint[] outline)
    {
        // The remainder closes the outline. Two equal neighbours give an edge from a point to
        // itself, which Cut drops.
        for (var i = 0; i < outline.Length; i++) _edges.Add((Number(outline[i]), Number(outline[(i + 1) % outline.Length])));
    }

    /// Cutting moves edges by up to a grid step, so that they may meet others anew: repeated until nothing is left to cut.
    public void Cut()
    {
        for (var isCut = true; isCut;)
        {
            isCut = false;
            var pieces = new List<(int From, int To)>(_edges.Count * 2);
            for (var i = 0; i < _edges.Count; i++)
            {
                FindCuts(i);
                isCut |= _cuts.Count > 0;
                _cuts.Sort();
                var from = _edges[i].From;
                foreach (var (_, point) in _cuts)
                {
                    // Two cuts may name the same point, which would leave a piece without length.
                    if (point != from) pieces.Add((from, point));
                    from = point;
                }

                if (from != _edges[i].To) pieces.Add((from, _edges[i].To));
            }

            // With the smaller number first, (5, 2) and (2, 5) become one edge, so a side shared
            // by two outlines stays only once.
            _edges = [.. pieces.Select(edge => edge.From < edge.To ? edge : (edge.To, edge.From)).Distinct()];
        }
    }

    private void FindCuts(int edge)
    {
        _cuts.Clear();
        var (from, to) = (_points[_edges[edge].From], _points[_edges[edge].To]);
        var length = GroundPoint.Distance(from, to);
        int left = Math.Min(from.X, to.X) - Grid, right = Math.Max(from.X, to.X) + Grid;
        int low = Math.Min(from.Z, to.Z) - Grid, high = Math.Max(from.Z, to.Z) + Grid;

        for (var i = 0; i < _points.Count; i++)
        {
            var point = _points[i];
            if (point.X < left || point.X > right || point.Z < low || point.Z > high) continue;
            // Side is the distance from the line times the edge's length, so this accepts points
            // less than one grid step away.
            if (Math.Abs(GroundPoint.Side(from, to, point)) < (long)Grid * length) AddCut(i);
        }

        // Crossings with earlier edges were found there, and their points are known by now.
        for (var i = edge + 1; i < _edges.Count; i++)
        {
            var (a, b) = (_points[_edges[i].From], _points[_edges[i].To]);
            if (Math.Max(a.X, b.X) < left || Math.Min(a.X, b.X) > right || Math.Max(a.Z, b.Z) < low || Math.Min(a.Z, b.Z) > high) continue;
            long sideA = GroundPoint.Side(from, to, a), sideB = GroundPoint.Side(from, to, b);
            long sideFrom = GroundPoint.Side(a, b, from), sideTo = GroundPoint.Side(a, b, to);
            if (Math.Sign(sideA) * Math.Sign(sideB) >= 0 || Math.Sign(sideFrom) * Math.Sign(sideTo) >= 0) continue;
            // Rounding moves the crossing by at most 32 per axis, about 45 in all. That is below
            // 64, so the later edge finds it among the points.
            AddCut(Number(new(Between(a.X, b.X), Between(a.Z, b.Z))));

            // The sides have opposite signs, so the divisor is never zero. With sides 300 and
            // -100, the crossing lies 3/4 of the way from a to b. The product can exceed a long.
            int Between(int start, int end) => Round(start + (long)((Int128)((long)end - start) * sideA / (sideA - sideB)));
        }

        void AddCut(int point)
        {
            var place = _points[point];
            // Grows along the edge from 0 to the squared length, which gives the sorting order and
            // leaves out what lies beyond the ends.
            var along = ((long)to.X - from.X) * ((long)place.X - from.X) + ((long)to.Z - from.Z) * ((long)place.Z - from.Z);
            if (along > 0 && along < (long)length * length && place != from && place != to) _cuts.Add((along, point));
        }
    }

    private int Number(GroundPoint point)
    {
        if (!_known.TryGetValue(point, out var number))
        {
            _known.Add(point, number = _points.Count);
            _points.Add(point);
        }

        return number;
    }

    /// <summary>
    /// Rounds to the nearest multiple of 64, halves upwards: 95 gives 64, 96 gives 128, -32 gives
    /// 0.
    /// </summary>
    private static int Round(long raw) => (int)((raw + Grid / 2) & -Grid);
}
