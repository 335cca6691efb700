using System.Runtime.InteropServices;

namespace Draskel.Lockstep;

/// A side of a triangle, with the triangle on its left. Each triangle takes four places of the edge list, the last one empty, so that an
/// edge's number tells its triangle and its neighbours without a division.
[StructLayout(LayoutKind.Sequential)]
internal struct MeshEdge
{
    public const int None = -1;

    public GroundPoint From;

    /// The same side as an edge of the neighbouring triangle. `None`: the mesh ends here.
    public int Twin;

    /// The bend of the mesh's border at `From`, where ways may turn. `None`: there is none.
    public int Bend;

    public static int Next(int edge) => (edge & 3) == 2 ? edge - 2 : edge + 1;
    public static int Previous(int edge) => (edge & 3) == 0 ? edge + 2 : edge - 1;
}
