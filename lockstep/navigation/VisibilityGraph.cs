using System.Runtime.InteropServices;

namespace Draskel.Lockstep;

/// <summary>The bends of a mesh's border and the straight ways between them. The shortest way between any two points turns at bends only.</summary>
internal sealed class VisibilityGraph
{
    private readonly List<Bend> _bends = [];
    private readonly List<int> _triangles = [];

    /// <summary>Where in <c>_ways</c> the ways from each bend begin. They end where the next bend's ways begin.</summary>
    private readonly int[] _starts;
    private readonly Way[] _ways;

    public VisibilityGraph(MeshEdge[] edges)
    {
        for (var edge = 0; edge < edges.Length; edge++)
        {
            // Looks for bends only at edges of the border. Exactly one such edge begins at each bend, so each bend is found once.
            if ((edge & 3) != 3 && edges[edge].Twin < 0) FindBend(edges, edge);
        }

        var sight = new MeshVisibility(edges);
        var ways = new List<Way>();
        _starts = new int[_bends.Count + 1];
        for (var i = 0; i < _bends.Count; i++)
        {
            var from = _bends[i];
            sight.Look(from.Point, CollectionsMarshal.AsSpan(_triangles).Slice(from.FirstTriangle, from.TriangleCount));
            var seen = sight.Found.ToArray();
            Array.Sort(seen);
            for (var k = 0; k < seen.Length; k++)
            {
                if (seen[k] == i || (k > 0 && seen[k] == seen[k - 1])) continue;
                var to = _bends[seen[k]];
                if (from.IsPassedFrom(to.Point) && to.IsPassedFrom(from.Point))
                    ways.Add(new Way(seen[k], GroundPoint.Distance(from.Point, to.Point)));
            }

            _starts[i + 1] = ways.Count;
        }

        _ways = [.. ways];
    }

    public int Count => _bends.Count;

    public Bend this[int bend] => _bends[bend];

    public ReadOnlySpan<Way> From(int bend) => _ways.AsSpan(_starts[bend], _starts[bend + 1] - _starts[bend]);

    private void FindBend(MeshEdge[] edges, int border)
    {
        var point = edges[border].From;
        var firstTriangle = _triangles.Count;
        var edge = border;
        while (true)
        {
            _triangles.Add(edge >> 2);
            var next = edges[MeshEdge.Previous(edge)].Twin;
            if (next < 0) break;
            edge = next;
        }

        // The next points of the border on both sides of this one. The ground lies between them, counter-clockwise from `right` to `left`.
        GroundPoint right = edges[MeshEdge.Next(border)].From, left = edges[MeshEdge.Previous(edge)].From;
        if (GroundPoint.Side(point, right, left) >= 0)
        {
            // The border is straight here, or runs around the ground like the corner of a room. No way turns at such a point, so it is no bend.
            _triangles.RemoveRange(firstTriangle, _triangles.Count - firstTriangle);
            return;
        }

        for (edge = border; edge >= 0; edge = edges[MeshEdge.Previous(edge)].Twin) edges[edge].Bend = _bends.Count;
        _bends.Add(new Bend(point, right, left, firstTriangle, _triangles.Count - firstTriangle));
    }
}

/// <summary>A corner of the border around which ways can lead, since it sticks out into the ground. <c>Right</c> and <c>Left</c>: the next points of the border
/// on both sides.</summary>
internal readonly record struct Bend(GroundPoint Point, GroundPoint Right, GroundPoint Left, int FirstTriangle, int TriangleCount)
{
    /// <summary>Whether a way that comes from a point can lead around this corner. False: it would run into the border.</summary>
    public bool IsPassedFrom(GroundPoint from)
    {
        long right = GroundPoint.Side(from, Point, Right), left = GroundPoint.Side(from, Point, Left);

        // The way runs into the border if `Right` and `Left` lie on different sides of it. If both lie on the same side, the way leads past the corner.
        if (right > GroundPoint.Tolerance(Point, Right) && left < -GroundPoint.Tolerance(Point, Left)) return false;
        return !(right < -GroundPoint.Tolerance(Point, Right) && left > GroundPoint.Tolerance(Point, Left));
    }
}

internal readonly record struct Way(int To, int Length);
