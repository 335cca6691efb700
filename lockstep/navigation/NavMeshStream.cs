namespace Draskel.Lockstep;

/// <summary>Turns a mesh into bytes and back, to send it to peers that don't have the map from which it was made. Reading checks the mesh, since a harmful
/// machine may have sent it.</summary>
public static class NavMeshStream
{
    /// <summary>The first byte of every mesh. No file that designers write begins with it.</summary>
    private const byte Mark = 1;

    /// <summary>Larger meshes are refused. All peers have to prepare the mesh for searches in the same tick, and the raid stands still until they
    /// have.</summary>
    private const int MostTriangles = 3000;

    /// <summary>How far from the origin a corner may lie along each axis.</summary>
    private const int Farthest = 256 << Fixed.FractionBits;

    private const int Regions = 32;

    private const int TriangleBits = 7 * 32;

    public static bool IsMesh(ReadOnlySpan<byte> bytes) => bytes is [Mark, ..];

    public static byte[] Write(NavMesh mesh)
    {
        var stream = BitStream.Write();
        var mark = Mark;
        stream.Serialize(ref mark);
        stream.SerializeCount(mesh.TriangleCount);
        for (var i = 0; i < mesh.TriangleCount; i++)
        {
            var (a, b, c, region, _) = mesh.Triangle(i);
            var triangle = (GroundPoint.Of(a), GroundPoint.Of(b), GroundPoint.Of(c));
            Serialize(stream, ref triangle, ref region);
        }

        return stream.ToArray();
    }

    /// <summary>Null: the bytes are no mesh, or a faulty one, or one so large that preparing it would hold up the raid.</summary>
    public static NavMesh? Read(string name, byte[] bytes)
    {
        var stream = BitStream.Read(bytes);
        var mark = Mark;
        stream.Serialize(ref mark);
        var count = stream.SerializeCount(0, TriangleBits);
        if (count > MostTriangles) return null;

        var triangles = new (GroundPoint A, GroundPoint B, GroundPoint C)[count];
        var regions = new int[count];
        for (var i = 0; i < count; i++) Serialize(stream, ref triangles[i], ref regions[i]);
        return stream.IsCorrupt || !IsSound(triangles) || regions.Any(region => region is < 0 or >= Regions)
            ? null
            : new NavMesh(triangles, regions) { Name = name };
    }

    private static void Serialize(BitStream stream, ref (GroundPoint A, GroundPoint B, GroundPoint C) triangle, ref int region)
    {
        Serialize(stream, ref triangle.A);
        Serialize(stream, ref triangle.B);
        Serialize(stream, ref triangle.C);
        stream.Serialize(ref region);
    }

    private static void Serialize(BitStream stream, ref GroundPoint point)
    {
        var (x, z) = (point.X, point.Z);
        stream.Serialize(ref x);
        stream.Serialize(ref z);
        point = new(x, z);
    }

    /// <summary>Whether all triangles lie near the origin and counter-clockwise, and no two lie on the same side of a shared edge.</summary>
    private static bool IsSound((GroundPoint A, GroundPoint B, GroundPoint C)[] triangles)
    {
        var sides = new HashSet<(GroundPoint From, GroundPoint To)>();
        foreach (var (a, b, c) in triangles)
        {
            if (!IsNear(a) || !IsNear(b) || !IsNear(c) || GroundPoint.Side(a, b, c) < 0) return false;
            if (!sides.Add((a, b)) || !sides.Add((b, c)) || !sides.Add((c, a))) return false;
        }

        return true;
    }

    private static bool IsNear(GroundPoint point) => Math.Abs((long)point.X) <= Farthest && Math.Abs((long)point.Z) <= Farthest;
}
