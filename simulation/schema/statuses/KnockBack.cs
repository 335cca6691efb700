namespace Draskel.Simulation;

/// <summary>Pushes an entity over the ground, for a given distance or up to the first wall.</summary>
[Component]
public partial struct KnockBack
{
    public LayerMask Obstacles;    // what stops it
    public Bool32 IsActive;
    public Bool32 IsRecovering;
    private readonly int _gap;
    public Fixed Duration;
    public Fixed KnockBackTimer;   // seconds so far
    public Fixed RecoveryDuration;
    public Fixed RecoveryTimer;    // seconds so far
    public FixedVector3 Direction;
    public FixedVector3 InitialPosition;
    public FixedVector3 TargetPosition;
}

[Record, NotInPrototype]
public partial struct KnockBackInfo
{
    public EntityHandle Source;
    public EntityHandle Target;
    public FixedVector3 Direction;   // its length is the distance
}

/// <summary>Something pushes an entity away.</summary>
[Signal] public interface ISignalOnKnockedBack { void OnKnockedBack(Frame frame, KnockBackInfo knockBackInfo); }

/// <summary>An entity is being pushed away.</summary>
[Event(38)] public partial class EventKnockedBack { public KnockBackInfo KnockBackInfo; }

/// <summary><c>Source</c>, the entity that was pushed away, has recovered from the push.</summary>
[Event(39)] public partial class EventRecoveredFromKnockBack { public EntityHandle Source; }
