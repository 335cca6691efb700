namespace Draskel.Lockstep;

/// An entity or a part of the map, the guest, within another entity's trigger.
[Record, NotInPrototype]
public partial struct TriggerPair
{
    public EntityHandle Trigger;

    /// None: a part of the map.
    public EntityHandle Other;

    /// -1: an entity.
    public int StaticColliderIndex;
    private readonly int _gap;

    /// The order in which contacts are signalled.
    internal readonly long Order =>
        ((long)Trigger.Index << 32) + (StaticColliderIndex < 0 ? Other.Index : Frame.MaxEntities + StaticColliderIndex);
}
