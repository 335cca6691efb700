using System.Runtime.InteropServices;

namespace Draskel.Lockstep;

/// What physics remembers from tick to tick.
[StructLayout(LayoutKind.Sequential)]
public struct PhysicsState
{
    public long Reserved;
}
