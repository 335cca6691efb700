using System.Runtime.InteropServices;

namespace Draskel.Lockstep;

/// <summary>A side of a triangle, with the triangle on its left. Each triangle takes four places of the edge list, the last one empty, so that an
/// edge's number tells its triangle and its neighbours without a division.</summary>
[StructLayout(LayoutKind.Sequential)]
internal struct MeshEdge
{
    public const int None = -1;

    public GroundPoint From;

    /// <summary>The same side as an edge of the neighbouring triangle. <c>None</c>: the mesh ends here.</summary>
    public int Twin;

    /// <summary>The bend of the mesh's border at <c>From</c>, where ways may turn. <c>None</c>: there is none.</summary>
    public int Bend;

    public static int Next(int edge) => (edge & 3) == 2 ? edge - 2 : edge + 1;
    public static int Previous(int edge) => (edge & 3) == 0 ? edge + 2 : edge - 1;
}
