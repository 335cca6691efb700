using System.Runtime.InteropServices;

namespace Draskel.Lockstep;

/// What navigation remembers from tick to tick.
[StructLayout(LayoutKind.Sequential)]
public struct NavigationState
{
    public long Reserved;
}
