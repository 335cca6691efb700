namespace Draskel.Simulation;

/// <summary>Lets a character go down instead of dying. A mate can help it up in time.</summary>
[Component]
public partial struct LastStand
{
    public int CurrentCharges;                       // how often it can still go down. 0: the next time kills it
    public int InvulnerabilityFramesOnGettingDown;   // ticks, counted from the last hit
    [Allowed(0, 100)] public int MaxCharges;
    [WithoutRule] public LayerMask PlayersLayerMask;
    public Bool32 IsActive;                          // down, or getting up
    public Bool32 IsGettingUp;
    public Bool32 IsRecovering;                      // a mate helps it up
    public EntityHandle AssistingEntity;
    private readonly int _gap;
    public Fixed DeathCountDown;                     // seconds left
    [Allowed(1, 3600)] public Fixed DelayBeforeDeath;                   // seconds
    [Allowed(0, 60)] public Fixed GettingUpDuration;
    public Fixed GettingUpTimer;                     // seconds left
    [Allowed(0, 30)] public Fixed MoveSpeed;                          // crawling
    [Allowed(0, 600)] public Fixed RecoveryDuration;                   // seconds of help needed
    [WithoutRule] public Fixed RecoveryRadius;       // `Reach` says how near a helper stands
    [Allowed(0, 100)] public Fixed RecoveryResetSpeed;                 // how fast progress is lost without help
    public Fixed RecoveryTimer;                      // seconds of help so far
}

/// <summary>A hit sent a character down instead of killing it.</summary>
[Signal] public interface ISignalOnLastStandStarted { void OnLastStandStarted(Frame frame, EntityHandle source); }

/// <summary>A mate has helped a character for long enough, and it gets up.</summary>
[Signal] public interface ISignalOnRecoveredFromLastStand { void OnRecoveredFromLastStand(Frame frame, EntityHandle source); }

/// <summary>A character that was on the ground stands again.</summary>
[Signal] public interface ISignalOnGotUpAfterLastStand { void OnGotUpAfterLastStand(Frame frame, EntityHandle source); }

/// <summary>The source kneels down to help the target.</summary>
[Signal]
public interface ISignalOnStartedAssistingCharacterInLastStand
{
    void OnStartedAssistingCharacterInLastStand(Frame frame, EntityHandle source, EntityHandle target);
}

/// <summary>A character went down.</summary>
[Event(68)] public partial class EventLastStandStarted { public EntityHandle Source; }

/// <summary>A mate has helped a character for long enough, and it gets up.</summary>
[Event(69)] public partial class EventRecoveredFromLastStand { public EntityHandle Source; }

/// <summary>A mate begins to help the source up.</summary>
[Event(70)] public partial class EventStartedRecoveringFromLastStand { public EntityHandle Source; }

/// <summary>A mate stopped helping a character before it could get up. Also raised when a character that was once helped up goes down again.</summary>
[Event(71)] public partial class EventStoppedRecoveringFromLastStand { public EntityHandle Source; }

/// <summary>A character that was on the ground stands again.</summary>
[Event(72)] public partial class EventGotUpAfterLastStand { public EntityHandle Source; }

/// <summary>The source begins to help the target up.</summary>
[Event(73)] public partial class EventStartedAssistingCharacterInLastStand { public EntityHandle Source; public EntityHandle Target; }

/// <summary>The helper stopped helping.</summary>
[Event(74)] public partial class EventStoppedAssistingCharacterInLastStand { public EntityHandle Source; }

/// <summary>The source has helped a mate up.</summary>
[Event(75)] public partial class EventRecoverAlly { public EntityHandle Source; }
