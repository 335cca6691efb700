namespace Draskel.Lockstep;

/// <summary>An entity or a part of the map, the guest, within another entity's trigger.</summary>
[Record, NotInPrototype]
public partial struct TriggerPair
{
    public EntityHandle Trigger;

    /// <summary>None: a part of the map.</summary>
    public EntityHandle Other;

    /// <summary>-1: an entity.</summary>
    public int StaticColliderIndex;
    private readonly int _gap;

    /// <summary>The order in which contacts are signalled.</summary>
    internal readonly long Order =>
        ((long)Trigger.Index << 32) + (StaticColliderIndex < 0 ? Other.Index : Frame.MaxEntities + StaticColliderIndex);
}
