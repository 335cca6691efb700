namespace Draskel.Lockstep;

/// <summary>Finds the shortest ways over one mesh. Exact up to the rounding of lengths, and without allocating.</summary>
internal sealed class PathSearch(NavMesh mesh)
{
    public const int NoWay = -1;

    private readonly VisibilityGraph _bends = mesh.Bends;
    private readonly MeshVisibility _sight = new(mesh.Edges);
    private readonly Node[] _nodes = new Node[mesh.Bends.Count];
    private readonly PriorityQueue<int, long> _open = new(256);
    private readonly int[] _around = new int[64];
    private int _search;

    /// <summary>Whether one can walk straight from a place in this triangle to another one.</summary>
    public bool IsStraight(GroundPoint from, int fromTriangle, GroundPoint to) => _sight.IsFree(from, Around(from, fromTriangle), to, mesh);

    /// <summary>Finds the shortest way, and writes the first bends on it into <c>way</c>. Returns how many bends the whole way has. 0: the way is
    /// straight.</summary>
    public int Find(GroundPoint from, int fromTriangle, GroundPoint to, int toTriangle, Span<ushort> way)
    {
        if (mesh.IslandOf(fromTriangle) != mesh.IslandOf(toTriangle)) return NoWay;
        if (IsStraight(from, fromTriangle, to)) return 0;

        _search++;
        _open.Clear();
        _sight.Look(to, Around(to, toTriangle));
        foreach (var bend in _sight.Found)
        {
            if (_bends[bend].IsPassedFrom(to)) Open(bend, to).SeesTarget = true;
        }

        _sight.Look(from, Around(from, fromTriangle));
        foreach (var bend in _sight.Found)
        {
            if (_bends[bend].IsPassedFrom(from)) Reach(bend, MeshEdge.None, GroundPoint.Distance(from, _bends[bend].Point), to);
        }

        while (_open.TryDequeue(out var next, out _))
        {
            ref var node = ref _nodes[next];
            if (node.IsDone) continue;
            if (node.SeesTarget) return Write(next, way);
            node.IsDone = true;
            foreach (var onward in _bends.From(next)) Reach(onward.To, next, node.Length + onward.Length, to);
        }

        return NoWay;
    }

    private void Reach(int bend, int previous, int length, GroundPoint to)
    {
        ref var node = ref Open(bend, to);
        if (length >= node.Length) return;
        node.Length = length;
        node.Previous = previous;

        // If two ways are equally long, the one whose bend has the lower number comes first, so that all peers choose the same way.
        _open.Enqueue(bend, ((long)(length + node.Rest) << 16) + bend);
    }

    /// <summary>The bend's node, cleared if it is from an earlier search.</summary>
    private ref Node Open(int bend, GroundPoint to)
    {
        ref var node = ref _nodes[bend];
        if (node.Search != _search)
            node = new Node { Search = _search, Length = int.MaxValue, Rest = GroundPoint.Distance(_bends[bend].Point, to) };
        return ref node;
    }

    private int Write(int last, Span<ushort> way)
    {
        var count = 0;
        for (var bend = last; bend != MeshEdge.None; bend = _nodes[bend].Previous) count++;
        var place = count;
        for (var bend = last; bend != MeshEdge.None; bend = _nodes[bend].Previous)
        {
            if (--place < way.Length) way[place] = (ushort)bend;
        }

        return count;
    }

    /// <summary>All triangles that contain a point. There are several if the point lies on an edge or a corner.</summary>
    private ReadOnlySpan<int> Around(GroundPoint point, int triangle)
    {
        var count = 1;
        _around[0] = triangle;
        for (var i = 0; i < count; i++)
        {
            for (var edge = _around[i] * 4; edge < _around[i] * 4 + 3; edge++)
            {
                var neighbour = mesh.Edges[edge].Twin >> 2;
                if (neighbour < 0 || count == _around.Length || !mesh.IsInside(neighbour, point)) continue;
                if (!_around.AsSpan(0, count).Contains(neighbour)) _around[count++] = neighbour;
            }
        }

        return _around.AsSpan(0, count);
    }

    private struct Node
    {
        public int Search;
        public int Length;

        /// <summary>The straight distance to the target.</summary>
        public int Rest;
        public int Previous;
        public bool IsDone;
        public bool SeesTarget;
    }
}
