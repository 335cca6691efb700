namespace Draskel.Lockstep;

/// <summary>What physics remembers from tick to tick.</summary>
[Record, NotInPrototype]
public partial struct PhysicsState
{
    /// <summary>A bit for each part of the map: set while the part has been switched from its initial state, on or off.</summary>
    public HeapList<ulong> Switched;

    /// <summary>The pairs of a trigger and an entity or part of the map within it. Sorted by the trigger's number, then by the other one's.</summary>
    public HeapList<TriggerPair> Touching;
}
