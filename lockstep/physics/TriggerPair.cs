using System.Runtime.InteropServices;

namespace Draskel.Lockstep;

/// Somebody, or a part of the map, within an entity's trigger.
[StructLayout(LayoutKind.Sequential)]
internal struct TriggerPair
{
    public EntityHandle Trigger;
    public EntityHandle Other;

    /// -1 for an entity.
    public int StaticColliderIndex;
    private readonly int _gap;
}
