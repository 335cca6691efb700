namespace Draskel.Lockstep;

/// <summary>Finds what can be seen from a point of a mesh. The view is followed from triangle to triangle through their common sides. It is a cone that each
/// side may make narrower.</summary>
internal sealed class MeshVisibility(MeshEdge[] edges)
{
    private Cone[] _ahead = new Cone[64];
    private int _aheadCount;

    private int[] _found = new int[64];
    private int _foundCount;

    /// <summary>The bends that <c>Look</c> has found, some of them more than once. A bend is a corner of the border around which ways can lead.</summary>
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

    /// <summary>Whether an agent can walk straight from a point in these triangles to another point. The way may touch corners of the border.</summary>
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

    /// <summary>Follows a cone through the triangle that it enters at <c>edge</c>, and returns the edge at which it enters the next triangle. If the cone
    /// leaves through both other sides, it is split, and the second half is followed later. Cones only get narrower, so this always ends.</summary>
    private int Cross(GroundPoint from, int edge, ref GroundPoint right, ref GroundPoint left)
    {
        // The tip is the triangle's corner opposite to `edge`. The next side leads from the right end of `edge` to the tip, the previous one from the tip to
        // the left end.
        int next = MeshEdge.Next(edge), previous = MeshEdge.Previous(edge);
        var tip = edges[previous].From;
        if (GroundPoint.Side(from, right, tip) <= 0) return edges[previous].Twin;
        if (GroundPoint.Side(from, left, tip) >= 0) return edges[next].Twin;
        Push(edges[previous].Twin, tip, left);
        left = tip;
        return edges[next].Twin;
    }

    /// <summary>Starts a cone through each side of a triangle. A side on which the point itself lies is left out: the triangle behind that side also contains
    /// the point, and starts cones of its own.</summary>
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
