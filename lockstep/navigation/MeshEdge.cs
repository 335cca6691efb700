using System.Runtime.InteropServices;

namespace Draskel.Lockstep;

/// <summary>A side of a triangle. The triangle lies to the left of it. Each triangle has four entries in the list of edges, of which the last one is unused. So
/// an edge's number divided by four is the number of its triangle, which is fast to calculate.</summary>
[StructLayout(LayoutKind.Sequential)]
internal struct MeshEdge
{
    public const int None = -1;

    public GroundPoint From;

    /// <summary>The number of the neighbouring triangle's edge that is the same side. <c>None</c>: the mesh ends here.</summary>
    public int Twin;

    /// <summary>The number of the bend at <c>From</c>: a corner of the mesh's border around which ways can lead. <c>None</c>: there is none.</summary>
    public int Bend;

    public static int Next(int edge) => (edge & 3) == 2 ? edge - 2 : edge + 1;
    public static int Previous(int edge) => (edge & 3) == 0 ? edge + 2 : edge - 1;
}
