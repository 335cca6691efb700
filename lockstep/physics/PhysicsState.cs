namespace Draskel.Lockstep;

/// <summary>What physics remembers from tick to tick.</summary>
[Record, NotInPrototype]
public partial struct PhysicsState
{
    /// <summary>A bit for each part of the map: set while the part is on and begins off, or the other way round.</summary>
    public HeapList<ulong> Switched;

    /// <summary>What stands in which trigger, by the trigger's number, then by the guest's.</summary>
    public HeapList<TriggerPair> Touching;
}
