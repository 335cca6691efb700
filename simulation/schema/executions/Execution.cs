namespace Draskel.Simulation;

/// <summary>A character that another one can finish off while it is down.</summary>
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

/// <summary>Moves the aggressor to where the animation of the execution has left it.</summary>
[Command(46, Sender.Anybody)]
public partial class ResyncEntityAnimatorTransform
{
    public EntityHandle Entity;
    public FixedVector3 Position;
    public FixedQuaternion Rotation;
}

/// <summary>A character begins to finish another one off.</summary>
[Signal]
public interface ISignalOnExecutionStarted
{
    void OnExecutionStarted(Frame frame, EntityHandle aggressor, EntityHandle victim, ExecutionConfig executionConfig);
}

/// <summary>A character begins to finish another one off.</summary>
[Event(197)]
public partial class EventExecutionStarted
{
    public EntityHandle Aggressor;
    public EntityHandle Victim;
    public ExecutionConfig ExecutionConfig = null!;
}

/// <summary>The execution is over.</summary>
[Event(198)]
public partial class EventExecutionEnded
{
    public EntityHandle Aggressor;
    public EntityHandle Victim;
    public ExecutionConfig ExecutionConfig = null!;
}
