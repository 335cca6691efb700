namespace Draskel.Lockstep;

/// What physics remembers from tick to tick.
[Record, NotInPrototype]
public partial struct PhysicsState
{
    /// A bit for each part of the map: set while the part is on and begins off, or the other way round.
    public HeapList<ulong> Switched;

    /// What stands in which trigger, by the trigger's number, then by the guest's.
    public HeapList<TriggerPair> Touching;
}
