namespace Draskel.Client;

// Reads the raid's navigation mesh, and never changes it.
public static partial class Extender
{
    /// <summary>A random place on the ground of these regions. Null: there is no such ground.</summary>
    public static Vector3? GetRandomPoint(this NavMesh mesh, int regions = NavMesh.AllRegions)
    {
        if (mesh.TriangleCount == 0) return null;
        var (min, max) = (new Vector3(float.MaxValue), new Vector3(float.MinValue));
        for (var i = 0; i < mesh.TriangleCount; i++)
        {
            var (a, b, c, _, _) = mesh.Triangle(i);
            foreach (var corner in (ReadOnlySpan<Vector3>)[a.ToVector(), b.ToVector(), c.ToVector()])
                (min, max) = (Vector3.Min(min, corner), Vector3.Max(max, corner));
        }
        var anywhere = new Bounds((min + max) / 2, max - min).RandomInsideBounds();
        return mesh.TryFindNearest(anywhere.ToFixed(), out var nearest, regions) ? nearest.ToVector() : null;
    }

    /// <summary>Finds a way and fills <c>path</c> with its corners, including both ends. False: there is no way, and <c>path</c> is empty.</summary>
    public static bool GetPath(this NavMesh mesh, List<Vector3> path, Vector3 fromPos, Vector3 toPos)
    {
        path.Clear();
        List<FixedVector3> way = [];
        if (!mesh.TryFindWay(fromPos.ToFixed(), toPos.ToFixed(), way)) return false;
        if (way is not [var first, ..] || first != fromPos.ToFixed()) path.Add(fromPos);
        path.AddRange(way.Select(corner => corner.ToVector()));
        return true;
    }

    public static float GetPathLength(IReadOnlyList<Vector3> path) => path.Zip(path.Skip(1), Vector3.Distance).Sum();
}
