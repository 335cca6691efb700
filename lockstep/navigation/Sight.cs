namespace Draskel.Lockstep;

/// Looks over a mesh from one point: through the sides of triangles, in cones that bends of the border narrow.
internal sealed class Sight(MeshEdge[] edges)
{
    private Cone[] _ahead = new Cone[64];
    private int _aheadCount;

    private int[] _found = new int[64];
    private int _foundCount;

    /// The bends in sight, some of them more than once.
    public ReadOnlySpan<int> Found => _found.AsSpan(0, _foundCount);

    /// Finds all bends that can be seen from a point in these triangles.
    public void Look(GroundPoint from, ReadOnlySpan<int> triangles)
    {
        _aheadCount = _foundCount = 0;
        foreach (var triangle in triangles)
        {
            for (var edge = triangle * 4; edge < triangle * 4 + 3; edge++)
            {
                Find(edges[edge].Bend);
                GroundPoint right = edges[edge].From, left = edges[MeshEdge.Next(edge)].From;
                // A point on the side itself sees the other triangle from within.
                if (GroundPoint.Side(right, left, from) > GroundPoint.Slack(right, left)) Push(edges[edge].Twin, right, left);
            }
        }

        while (_aheadCount > 0)
        {
            var cone = _ahead[--_aheadCount];
            Enter(from, cone.Edge, cone.Right, cone.Left);
        }
    }

    /// Whether one can walk straight from a point in these triangles to another in its triangle.
    public bool IsFree(GroundPoint from, ReadOnlySpan<int> triangles, GroundPoint to, int toTriangle, NavMesh mesh)
    {
        foreach (var triangle in triangles)
        {
            if (triangle == toTriangle || mesh.IsInside(triangle, to)) return true;
        }

        foreach (var triangle in triangles)
        {
            for (var edge = triangle * 4; edge < triangle * 4 + 3; edge++)
            {
                GroundPoint right = edges[edge].From, left = edges[MeshEdge.Next(edge)].From;
                if (edges[edge].Twin < 0 || GroundPoint.Side(right, left, from) <= GroundPoint.Slack(right, left)) continue;
                if (GroundPoint.Side(from, to, right) > GroundPoint.Slack(from, right)) continue;
                if (GroundPoint.Side(from, to, left) < -GroundPoint.Slack(from, left)) continue;
                if (Walk(from, edges[edge].Twin, to, mesh)) return true;
            }
        }

        return false;
    }

    private bool Walk(GroundPoint from, int edge, GroundPoint to, NavMesh mesh)
    {
        while (!mesh.IsInside(edge >> 2, to))
        {
            var tip = edges[MeshEdge.Previous(edge)].From;
            var side = GroundPoint.Side(from, to, tip);
            var (near, other) = side > 0 ? (MeshEdge.Next(edge), MeshEdge.Previous(edge)) : (MeshEdge.Previous(edge), MeshEdge.Next(edge));
            edge = edges[near].Twin;
            // Straight over the tip, either side will do.
            if (edge < 0 && Math.Abs(side) <= GroundPoint.Slack(from, tip)) edge = edges[other].Twin;
            if (edge < 0) return false;
        }

        return true;
    }

    /// Goes on through the two other sides of the triangle behind an edge, as far as they lie in the cone.
    private void Enter(GroundPoint from, int edge, GroundPoint right, GroundPoint left)
    {
        while (edge >= 0)
        {
            var previous = MeshEdge.Previous(edge);
            var tip = edges[previous].From;
            long sideOfRight = GroundPoint.Side(from, right, tip), sideOfLeft = GroundPoint.Side(from, left, tip);
            var slack = GroundPoint.Slack(from, tip);
            if (sideOfRight >= -slack && sideOfLeft <= slack) Find(edges[previous].Bend);

            // Next leads from the right end to the tip, previous from the tip to the left end.
            if (sideOfRight <= 0)
            {
                edge = edges[previous].Twin;
            }
            else if (sideOfLeft >= 0)
            {
                edge = edges[MeshEdge.Next(edge)].Twin;
            }
            else
            {
                Push(edges[previous].Twin, tip, left);
                edge = edges[MeshEdge.Next(edge)].Twin;
                left = tip;
            }
        }
    }

    private void Push(int edge, GroundPoint right, GroundPoint left)
    {
        if (edge < 0) return;
        if (_aheadCount == _ahead.Length) Array.Resize(ref _ahead, _aheadCount * 2);
        _ahead[_aheadCount++] = new Cone(edge, right, left);
    }

    private void Find(int bend)
    {
        if (bend < 0) return;
        if (_foundCount == _found.Length) Array.Resize(ref _found, _foundCount * 2);
        _found[_foundCount++] = bend;
    }

    private readonly record struct Cone(int Edge, GroundPoint Right, GroundPoint Left);
}
