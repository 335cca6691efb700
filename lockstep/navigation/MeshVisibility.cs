namespace Draskel.Lockstep;

/// <summary>Finds what can be seen from one point of a mesh. Sight passes from triangle to triangle through their sides, in cones that bends of the border narrow.</summary>
internal sealed class MeshVisibility(MeshEdge[] edges)
{
    private Cone[] _ahead = new Cone[64];
    private int _aheadCount;

    private int[] _found = new int[64];
    private int _foundCount;

    /// <summary>The bends in sight, some of them more than once.</summary>
    public ReadOnlySpan<int> Found => _found.AsSpan(0, _foundCount);

    /// <summary>Finds all bends that can be seen from a point in these triangles.</summary>
    public void Look(GroundPoint from, ReadOnlySpan<int> triangles)
    {
        _aheadCount = _foundCount = 0;
        foreach (var triangle in triangles)
        {
            for (var edge = triangle * 4; edge < triangle * 4 + 3; edge++) Find(edges[edge].Bend);
            PushSides(from, triangle);
        }

        while (_aheadCount > 0)
        {
            var (edge, right, left) = _ahead[--_aheadCount];
            while (edge >= 0)
            {
                var tip = edges[MeshEdge.Previous(edge)];
                var slack = GroundPoint.Tolerance(from, tip.From);
                if (GroundPoint.Side(from, right, tip.From) >= -slack && GroundPoint.Side(from, left, tip.From) <= slack) Find(tip.Bend);
                edge = Cross(from, edge, ref right, ref left);
            }
        }
    }

    /// <summary>Whether one can walk straight from a point in these triangles to another one. Touching a bend on the way is allowed.</summary>
    public bool IsFree(GroundPoint from, ReadOnlySpan<int> triangles, GroundPoint to, NavMesh mesh)
    {
        _aheadCount = 0;
        foreach (var triangle in triangles)
        {
            if (mesh.IsInside(triangle, to)) return true;
            PushSides(from, triangle);
        }

        var slack = GroundPoint.Tolerance(from, to);
        while (_aheadCount > 0)
        {
            var (edge, right, left) = _ahead[--_aheadCount];
            while (edge >= 0 && GroundPoint.Side(from, right, to) >= -slack && GroundPoint.Side(from, left, to) <= slack)
            {
                if (mesh.IsInside(edge >> 2, to)) return true;
                edge = Cross(from, edge, ref right, ref left);
            }
        }

        return false;
    }

    /// <summary>Leads a cone through the triangle that it enters at <c>edge</c>, and answers the edge at which it enters the next one. If it leaves
    /// through both other sides, the second is kept for later. A cone only gets narrower, so none runs in circles.</summary>
    private int Cross(GroundPoint from, int edge, ref GroundPoint right, ref GroundPoint left)
    {
        // The next side leads from the right end to the tip, the previous one from the tip to the left end.
        int next = MeshEdge.Next(edge), previous = MeshEdge.Previous(edge);
        var tip = edges[previous].From;
        if (GroundPoint.Side(from, right, tip) <= 0) return edges[previous].Twin;
        if (GroundPoint.Side(from, left, tip) >= 0) return edges[next].Twin;
        Push(edges[previous].Twin, tip, left);
        left = tip;
        return edges[next].Twin;
    }

    /// <summary>Starts a cone through each side of a triangle, but not through one on which the point lies: the triangle behind that is one of the point's own, too.</summary>
    private void PushSides(GroundPoint from, int triangle)
    {
        for (var edge = triangle * 4; edge < triangle * 4 + 3; edge++)
        {
            GroundPoint right = edges[edge].From, left = edges[MeshEdge.Next(edge)].From;
            if (GroundPoint.Side(right, left, from) > GroundPoint.Tolerance(right, left)) Push(edges[edge].Twin, right, left);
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
