namespace Draskel.Lockstep;

/// <summary>What physics remembers from tick to tick.</summary>
[Record, NotInPrototype]
public partial struct PhysicsState
{
    /// <summary>A bit for each part of the map: set while the part has been switched from its initial state, on or off.</summary>
    public HeapList<ulong> Switched;

    /// <summary>What stands in which trigger, by the trigger's number, then by the guest's.</summary>
    public HeapList<TriggerPair> Touching;
}
