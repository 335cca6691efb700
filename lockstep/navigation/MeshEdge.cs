using System.Runtime.InteropServices;

namespace Draskel.Lockstep;

/// A side of a triangle, which lies to its left. A triangle takes four places of the edge list, the last one empty,
/// so that an edge's number tells its triangle and its neighbours without a division.
[StructLayout(LayoutKind.Sequential)]
internal struct MeshEdge
{
    public const int None = -1;

    public GroundPoint From;

    /// The same side of the next triangle, or none at the mesh's end.
    public int Twin;

    /// The bend of the mesh's border at `From`, where ways may turn, or none.
    public int Bend;

    public static int Next(int edge) => (edge & 3) == 2 ? edge - 2 : edge + 1;
    public static int Previous(int edge) => (edge & 3) == 0 ? edge + 2 : edge - 1;
}
