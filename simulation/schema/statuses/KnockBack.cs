namespace Draskel.Simulation;

/// Pushes an entity over the ground, until a wall or its strength ends it.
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

/// Something pushes an entity away.
[Signal] public interface ISignalOnKnockedBack { void OnKnockedBack(Frame frame, KnockBackInfo knockBackInfo); }

/// An entity is being pushed away.
[Event(38)] public partial class EventKnockedBack { public KnockBackInfo KnockBackInfo; }

/// The source found its balance again.
[Event(39)] public partial class EventRecoveredFromKnockBack { public EntityHandle Source; }
