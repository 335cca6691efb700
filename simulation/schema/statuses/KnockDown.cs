namespace Draskel.Simulation;

/// <summary>Throws an entity off its feet, through the air.</summary>
[Component]
public partial struct KnockDown
{
    public LayerMask Obstacles;    // what stops it
    public Bool32 IsActive;
    public Bool32 IsRecovering;
    private readonly int _gap;
    public Fixed Duration;
    public Fixed KnockDownTimer;   // seconds so far
    public Fixed RecoveryDuration;
    public Fixed RecoveryTimer;    // seconds so far
    public Fixed UpwardFactor;     // height of the arc
    public FixedVector3 Direction;
    public FixedVector3 InitialPosition;
    public FixedVector3 TargetPosition;
}

[Record, NotInPrototype]
public partial struct KnockDownInfo
{
    public EntityHandle Source;
    public EntityHandle Target;
    public Fixed UpwardFactor;       // height of the arc
    public FixedVector3 Direction;   // its length is the distance
}

/// <summary>Something throws an entity off its feet.</summary>
[Signal] public interface ISignalOnKnockedDown { void OnKnockedDown(Frame frame, KnockDownInfo knockDownInfo); }

/// <summary>An entity is thrown off its feet.</summary>
[Event(36)] public partial class EventKnockedDown { public KnockDownInfo KnockDownInfo; }

/// <summary><c>Source</c>, the entity that was thrown off its feet, stands again.</summary>
[Event(37)] public partial class EventRecoveredFromKnockDown { public EntityHandle Source; }
