namespace Draskel.Lockstep;

/// What physics remembers from tick to tick.
[Record, NotInPrototype]
public partial struct PhysicsState
{
    /// A bit for each part of the map that is switched from how the map begins.
    public HeapList<ulong> Switched;

    /// Who stands in which trigger, by the trigger's number, then by the guest's.
    public HeapList<TriggerPair> Touching;
}
