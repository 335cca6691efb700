namespace Draskel.Simulation;

/// A character that another one can finish off while it is down.
[Component]
public partial struct Executable
{
    public Bool32 IsBeingExecuted;
    private readonly int _gap;
    public AssetRefExecutionConfig ExecutionConfig;
    public EntityHandle Aggressor;   // `None`: nobody executes it
    public Fixed ExecutionAnticipationElapsedTime;
    public Fixed ExecutionElapsedTime;
    public FixedVector3 AggressorInitialPosition;
    public FixedVector3 AggressorTargetPosition;
    public FixedQuaternion AggressorInitialRotation;
    public FixedQuaternion AggressorTargetRotation;
    public FixedQuaternion VictimInitialRotation;
    public FixedQuaternion VictimTargetRotation;
}

[AssetReference(typeof(ExecutionConfig))] public partial struct AssetRefExecutionConfig;

/// Moves the aggressor to where the animation of the execution has left it.
[Command(46, Sender.Anybody)]
public partial class ResyncEntityAnimatorTransform
{
    public EntityHandle entity;
    public FixedVector3 position;
    public FixedQuaternion rotation;
}

/// A character begins to finish another one off.
[Signal]
public interface ISignalOnExecutionStarted
{
    void OnExecutionStarted(Frame frame, EntityHandle aggressor, EntityHandle victim, ExecutionConfig executionConfig);
}

/// A character begins to finish another one off.
[Event(197)]
public partial class EventExecutionStarted
{
    public EntityHandle Aggressor;
    public EntityHandle Victim;
    public ExecutionConfig ExecutionConfig = null!;
}

/// The execution is over.
[Event(198)]
public partial class EventExecutionEnded
{
    public EntityHandle Aggressor;
    public EntityHandle Victim;
    public ExecutionConfig ExecutionConfig = null!;
}
