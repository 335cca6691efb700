namespace Draskel.Simulation;

/// <summary>What the game adds to <c>CharacterController3D</c>, the body that walks and falls.</summary>
[Component]
public partial struct CustomCharacterController3D
{
    public LayerMask GroundLayerMask;
    public Bool32 IsDashing;
    public Bool32 IsGrounded;
    public Bool32 IsInit;
    public Bool32 IsKnockedBack;
    public Bool32 IsKnockedDown;
    public Bool32 IsSprinting;
    public Bool32 IsStunned;
    public Fixed AnimationSpeed;          // for display only
    public Fixed FallingAcceleration;     // growth of `FallingSpeed` a second
    public Fixed FallingSpeed;            // multiplies gravity
    public Fixed GroundedDistanceCheck;   // how far down the ground is searched
    public Fixed RunningElapsedTime;      // seconds
}

/// <summary>A higher speed after a while of steady running.</summary>
[Component]
public partial struct Sprint
{
    public Bool32 IsActive;
    private readonly int _gap;
    [Allowed(-30, 30)] public Fixed BonusSpeed;
    [Allowed(0, 600)] public Fixed Delay;   // seconds of running before it starts
}

/// <summary>A character ran for long enough to sprint.</summary>
[Signal] public interface ISignalOnSprintStarted { void OnSprintStarted(Frame frame, EntityHandle source); }

/// <summary>A sprint ended: the character slowed down, aimed or was hit.</summary>
[Signal] public interface ISignalOnSprintEnded { void OnSprintEnded(Frame frame, EntityHandle source); }

/// <summary>A character left the ground, or landed.</summary>
[Event(27)] public partial class EventGroundedStateChanged { public EntityHandle Source; public Bool32 Value; }

/// <summary>A character ran for long enough to sprint.</summary>
[Event(45)] public partial class EventSprintStarted { public EntityHandle Source; }

/// <summary>A sprint ended: the character slowed down, aimed or was hit.</summary>
[Event(46)] public partial class EventSprintEnded { public EntityHandle Source; }
