namespace Draskel.Simulation;

[Component]
public partial struct Stun
{
    public Bool32 IsActive;
    private readonly int _gap;
    public Fixed StunTimer;   // seconds left
}

[Record, NotInPrototype]
public partial struct StunInfo
{
    public Element Element;
    public Bool32 ShallFlash;   // also blinds
    public EntityHandle Source;
    public EntityHandle Target;
    public Fixed Duration;
}

/// <summary>Something stuns an entity.</summary>
[Signal] public interface ISignalOnStunned { void OnStunned(Frame frame, StunInfo stunInfo); }

/// <summary>A stun took hold.</summary>
[Event(34)] public partial class EventStunned { public StunInfo StunInfo; }

/// <summary>The stun is over: <c>Source</c>, the entity that was stunned, can act again.</summary>
[Event(35)] public partial class EventRecoveredFromStun { public EntityHandle Source; }
