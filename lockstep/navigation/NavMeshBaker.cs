namespace Draskel.Lockstep;

/// <summary>Divides the ground on which agents can walk into triangles. Where outlines overlap, the one that was added last counts.</summary>
public sealed class NavMeshBaker
{
    private const int Blocked = -1;

    private readonly List<(Outline Outline, int Region)> _layers = [];

    /// <summary>Adds ground to walk on. Region 0: the ground belongs to no region.</summary>
    public void AddGround(Outline outline, int region = 0) => _layers.Add((outline, region));

    /// <summary>Adds an obstacle. Agents count as points, so its outline has to be larger than the obstacle by the radius of an agent.</summary>
    public void AddObstacle(Outline outline) => _layers.Add((outline, Blocked));

    public NavMesh Bake(string name)
    {
        var network = new PlanarGraph();
        network.Add(_layers.Select(layer => layer.Outline.Points));
        network.Cut();

        var all = new Triangulation(network);
        var triangles = new List<(GroundPoint A, GroundPoint B, GroundPoint C)>();
        var regions = new List<int>();
        for (var i = 0; i < all.Count; i++)
        {
            var region = RegionOf(all[i]);
            if (region == Blocked) continue;
            triangles.Add(all[i]);
            regions.Add(region);
        }

        return new NavMesh(triangles, regions) { Name = name };
    }

    /// <summary>The region of a triangle, or <c>Blocked</c>. Edges have been cut where they cross, so each triangle lies wholly inside or outside of each outline.</summary>
    private int RegionOf((GroundPoint A, GroundPoint B, GroundPoint C) triangle)
    {
        var (a, b, c) = triangle;
        for (var i = _layers.Count - 1; i >= 0; i--)
        {
            var (outline, region) = _layers[i];
            GroundPoint low = outline.Lowest, high = outline.Highest;
            if (Math.Max(a.X, Math.Max(b.X, c.X)) < low.X || Math.Min(a.X, Math.Min(b.X, c.X)) > high.X) continue;
            if (Math.Max(a.Z, Math.Max(b.Z, c.Z)) < low.Z || Math.Min(a.Z, Math.Min(b.Z, c.Z)) > high.Z) continue;
            if (Covers(outline.Points, a, b, c, region == Blocked)) return region;
        }

        return Blocked;
    }

    /// <summary>Whether an outline covers a triangle. Cutting moves edges a little, which leaves splinters along them: very thin triangles.
    /// <c>withSplinters</c>: splinters count as covered, too. This is used for obstacles, but not for ground.</summary>
    private static bool Covers(GroundPoint[] outline, GroundPoint a, GroundPoint b, GroundPoint c, bool withSplinters)
    {
        for (var i = 0; i < outline.Length; i++)
        {
            var (from, to) = (outline[i], outline[(i + 1) % outline.Length]);
            var side = GroundPoint.Side(from, to, a) + GroundPoint.Side(from, to, b) + GroundPoint.Side(from, to, c);
            var splinter = 3 * PlanarGraph.Grid * GroundPoint.Tolerance(from, to);
            if (withSplinters ? side < -splinter : side < splinter) return false;
        }

        return true;
    }
}
