using System.Runtime.InteropServices;

namespace Draskel.Lockstep;

/// <summary>The bends of a mesh's border and the straight ways between them. The shortest way between any two points turns at bends only.</summary>
internal sealed class VisibilityGraph
{
    private readonly List<Bend> _bends = [];
    private readonly List<int> _triangles = [];

    /// <summary>The ways from bend i begin at entry i and end before those of the next one.</summary>
    private readonly int[] _starts;
    private readonly Way[] _ways;

    public VisibilityGraph(MeshEdge[] edges)
    {
        for (var edge = 0; edge < edges.Length; edge++)
        {
            // Around each bend, counter-clockwise, the ground begins at one border edge, so each bend is found once.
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

        // The ground lies between these two, counter-clockwise.
        GroundPoint right = edges[MeshEdge.Next(border)].From, left = edges[MeshEdge.Previous(edge)].From;
        if (GroundPoint.Side(point, right, left) >= 0)
        {
            // A corner of the ground, or a straight border: no way turns here.
            _triangles.RemoveRange(firstTriangle, _triangles.Count - firstTriangle);
            return;
        }

        for (edge = border; edge >= 0; edge = edges[MeshEdge.Previous(edge)].Twin) edges[edge].Bend = _bends.Count;
        _bends.Add(new Bend(point, right, left, firstTriangle, _triangles.Count - firstTriangle));
    }
}

/// <summary>A corner that stands out into the ground. <c>Right</c> and <c>Left</c> are where the border leads from it.</summary>
internal readonly record struct Bend(GroundPoint Point, GroundPoint Right, GroundPoint Left, int FirstTriangle, int TriangleCount)
{
    /// <summary>Whether a way from a point can turn around the corner. Others run against it.</summary>
    public bool IsPassedFrom(GroundPoint from)
    {
        long right = GroundPoint.Side(from, Point, Right), left = GroundPoint.Side(from, Point, Left);

        // With one border on each side, the way runs against the corner.
        if (right > GroundPoint.Tolerance(Point, Right) && left < -GroundPoint.Tolerance(Point, Left)) return false;
        return !(right < -GroundPoint.Tolerance(Point, Right) && left > GroundPoint.Tolerance(Point, Left));
    }
}

internal readonly record struct Way(int To, int Length);
