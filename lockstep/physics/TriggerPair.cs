namespace Draskel.Lockstep;

/// Somebody, or a part of the map, within an entity's trigger.
[Record, NotInPrototype]
public partial struct TriggerPair
{
    public EntityHandle Trigger;

    /// None for a part of the map.
    public EntityHandle Other;

    /// -1 for an entity.
    public int StaticColliderIndex;
    private readonly int _gap;

    /// The order in which contacts are told.
    internal readonly long Order =>
        ((long)Trigger.Index << 32) + (StaticColliderIndex < 0 ? Other.Index : Frame.MaxEntities + StaticColliderIndex);
}
