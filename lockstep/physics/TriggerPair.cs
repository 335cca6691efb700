namespace Draskel.Lockstep;

/// <summary>A trigger, and an entity or part of the map within it. The code calls the latter the guest.</summary>
[Record, NotInPrototype]
public partial struct TriggerPair
{
    public EntityHandle Trigger;

    /// <summary>The entity within the trigger. None: it is a part of the map.</summary>
    public EntityHandle Other;

    /// <summary>The index of the part of the map in <c>MapAsset.StaticColliders</c>. -1: an entity is within the trigger.</summary>
    public int StaticColliderIndex;
    private readonly int _gap;

    /// <summary>The order in which contacts are signalled.</summary>
    internal readonly long Order =>
        ((long)Trigger.Index << 32) + (StaticColliderIndex < 0 ? Other.Index : Frame.MaxEntities + StaticColliderIndex);
}
