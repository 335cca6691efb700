namespace Draskel.Lockstep;

/// <summary>The ground on which agents may stand, in triangles at height 0. Agents count as points on it. So that their bodies still keep out of obstacles, the
/// holes for obstacles are larger than these by an agent's radius.</summary>
public sealed class NavMesh : Asset
{
    /// <summary>A mask that includes every region. The insides of houses are a region, so that searches can leave them out. Most ground has no region, and is
    /// part of every search.</summary>
    public const int AllRegions = -1;
    public const int NoRegion = 0;

    /// <summary>How far above or below the ground a point still counts as being on it.</summary>
    private const long HighestFeet = 1 << Fixed.FractionBits;

    private readonly int[] _regions;
    private readonly int[] _islands;
    private readonly TriangleGrid _grid;
    private readonly ThreadLocal<PathSearch> _search;

    internal NavMesh(IReadOnlyList<(GroundPoint A, GroundPoint B, GroundPoint C)> triangles, IReadOnlyList<int> regions)
    {
        Edges = new MeshEdge[triangles.Count * 4];
        for (var i = 0; i < triangles.Count; i++)
        {
            (Edges[i * 4].From, Edges[i * 4 + 1].From, Edges[i * 4 + 2].From) = triangles[i];
            for (var edge = i * 4; edge < i * 4 + 4; edge++) Edges[edge].Twin = Edges[edge].Bend = MeshEdge.None;
        }

        _regions = [.. regions];
        _islands = new int[triangles.Count];
        JoinEdges();
        FindIslands();
        _grid = new TriangleGrid(Edges);
        Bends = new VisibilityGraph(Edges);
        _search = new ThreadLocal<PathSearch>(() => new PathSearch(this));
    }

    public int TriangleCount => _regions.Length;

    /// <summary>How many separate grounds there are. No way leads from one to another.</summary>
    public int IslandCount { get; private set; }

    internal MeshEdge[] Edges { get; }

    internal VisibilityGraph Bends { get; }

    /// <summary>The search of this thread. It remembers nothing between two searches.</summary>
    internal PathSearch Search => _search.Value!;

    /// <summary>The corners of one triangle, with its region and its island.</summary>
    public (FixedVector3 A, FixedVector3 B, FixedVector3 C, int Region, int Island) Triangle(int index) =>
        (Edges[index * 4].From.ToVector(), Edges[index * 4 + 1].From.ToVector(), Edges[index * 4 + 2].From.ToVector(),
            _regions[index], _islands[index]);

    public bool Contains(FixedVector3 point, int regions = AllRegions) =>
        Math.Abs(point.Y.Raw) <= HighestFeet && _grid.Find(GroundPoint.Of(point), this, new WalkableArea(regions)) >= 0;

    /// <summary>Finds the point of the mesh that is nearest to <c>point</c>. False: the mesh has no ground in these regions, and <c>nearest</c> is <c>point</c>
    /// itself.</summary>
    public bool TryFindNearest(FixedVector3 point, out FixedVector3 nearest, int regions = AllRegions)
    {
        var triangle = _grid.FindNearest(GroundPoint.Of(point), this, new WalkableArea(regions), out var place);
        nearest = triangle < 0 ? point : place.ToVector();
        return triangle >= 0;
    }

    /// <summary>A random point of the mesh, evenly chosen from the circle. If several attempts miss the mesh: its point nearest to the centre.</summary>
    public FixedVector3 RandomPoint(FixedVector3 centre, Fixed radius, ref RandomGenerator random, int regions = AllRegions)
    {
        for (var attempt = 0; attempt < 8; attempt++)
        {
            var distance = FixedMath.Sqrt(random.Next()) * radius;
            var angle = random.Next(0, 2 * Fixed.Pi);
            var point = new FixedVector3(centre.X + FixedMath.Sin(angle) * distance, 0, centre.Z + FixedMath.Cos(angle) * distance);
            if (Contains(point, regions)) return point;
        }

        TryFindNearest(centre, out var nearest, regions);
        return nearest;
    }

    /// <summary>A random point, evenly chosen from the whole mesh. If many attempts miss the mesh: a point of its border.</summary>
    public FixedVector3 RandomPoint(ref RandomGenerator random, int regions = AllRegions)
    {
        var (low, high) = _grid.Box;
        var point = low;
        for (var attempt = 0; attempt < 50; attempt++)
        {
            point = new(random.Next(low.X, high.X), 0, random.Next(low.Z, high.Z));
            if (Contains(point, regions)) return point;
        }

        TryFindNearest(point, out var nearest, regions);
        return nearest;
    }

    /// <summary>Adds the points at which the shortest way between two points of the mesh turns, and its end. False when there is no way.</summary>
    public bool TryFindWay(FixedVector3 from, FixedVector3 to, List<FixedVector3> way)
    {
        var fromTriangle = FindNearest(GroundPoint.Of(from), -1, out var start);
        var toTriangle = FindNearest(GroundPoint.Of(to), -1, out var end);
        if (fromTriangle < 0) return false;

        Span<ushort> bends = stackalloc ushort[256];
        var count = Search.Find(start, fromTriangle, end, toTriangle, bends);
        if (count == PathSearch.NoWay) return false;
        foreach (var bend in bends[..Math.Min(count, bends.Length)]) way.Add(Bends[bend].Point.ToVector());
        way.Add(end.ToVector());
        return true;
    }

    /// <summary>The number of the island at a point: a part of the mesh that isn't connected with the others. If the point isn't on the mesh, the nearest
    /// island counts. -1: the mesh is empty. <c>lastTriangle</c>: the triangle in which an agent was last, which may save a search.</summary>
    public int IslandAt(FixedVector3 point, int lastTriangle = -1) =>
        FindNearest(GroundPoint.Of(point), lastTriangle, out _) is var triangle and >= 0 ? _islands[triangle] : -1;

    internal int IslandOf(int triangle) => _islands[triangle];

    internal bool IsPart(int triangle, WalkableArea ground) =>
        (ground.Island < 0 || _islands[triangle] == ground.Island)
        && (_regions[triangle] == NoRegion || (ground.Regions & (1 << _regions[triangle])) != 0);

    /// <summary>The mesh's point nearest to a place, and its triangle. -1: the mesh is empty. <c>lastTriangle</c> is tried first, since agents seldom leave it.</summary>
    internal int FindNearest(GroundPoint place, int lastTriangle, out GroundPoint nearest)
    {
        nearest = place;
        return (uint)lastTriangle < (uint)TriangleCount && IsInside(lastTriangle, place)
            ? lastTriangle
            : _grid.FindNearest(place, this, new WalkableArea(AllRegions), out nearest);
    }

    internal int FindNearest(GroundPoint place, WalkableArea ground, out GroundPoint nearest) =>
        _grid.FindNearest(place, this, ground, out nearest);

    /// <summary>Whether a triangle contains a point. Points on its border count, even if rounding has moved them out a little.</summary>
    internal bool IsInside(int triangle, GroundPoint point)
    {
        var (a, b, c) = (Edges[triangle * 4].From, Edges[triangle * 4 + 1].From, Edges[triangle * 4 + 2].From);
        return GroundPoint.Side(a, b, point) >= -GroundPoint.Tolerance(a, b)
            && GroundPoint.Side(b, c, point) >= -GroundPoint.Tolerance(b, c)
            && GroundPoint.Side(c, a, point) >= -GroundPoint.Tolerance(c, a);
    }

    private void JoinEdges()
    {
        var open = new Dictionary<(GroundPoint From, GroundPoint To), int>();
        for (var edge = 0; edge < Edges.Length; edge++)
        {
            if ((edge & 3) == 3) continue;
            var (from, to) = (Edges[edge].From, Edges[MeshEdge.Next(edge)].From);
            if (open.Remove((to, from), out var twin)) (Edges[edge].Twin, Edges[twin].Twin) = (twin, edge);
            else open.Add((from, to), edge);
        }
    }

    private void FindIslands()
    {
        Array.Fill(_islands, -1);
        var ahead = new Stack<int>();
        for (var first = 0; first < _islands.Length; first++)
        {
            if (_islands[first] >= 0) continue;
            _islands[first] = IslandCount;
            ahead.Push(first);
            while (ahead.TryPop(out var triangle))
            {
                for (var edge = triangle * 4; edge < triangle * 4 + 3; edge++)
                {
                    var neighbour = Edges[edge].Twin >> 2;
                    if (neighbour < 0 || _islands[neighbour] >= 0) continue;
                    _islands[neighbour] = IslandCount;
                    ahead.Push(neighbour);
                }
            }

            IslandCount++;
        }
    }
}

/// <summary>The triangles in which a search looks: those without a region, and those of the regions in the mask <c>Regions</c>. <c>Island</c>: only triangles
/// of this island count. -1: those of all islands.</summary>
internal readonly record struct WalkableArea(int Regions, int Island = -1);
