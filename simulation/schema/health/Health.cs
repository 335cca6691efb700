namespace Draskel.Simulation;

/// The health of an entity that can be hurt.
[Component]
public partial struct Health
{
    public int CurrentValue;
    [WithoutRule] public int InitialValue;
    public int InvulnerabilityFramesAfterHit;   // ticks
    public int LastDamageTakenFrame;            // a tick of `frame.Clock`
    [Allowed(1, 1000000)] public int MaxValue;                        // before skills and armour
    public Bool32 DamageReducedToOne;           // every hit costs one point
    public Bool32 IsDead;
    public Bool32 IsRecoveringFromRevive;
    public Bool32 IsReviving;
    public Bool32 KeepColliderOnDeath;
    public Fixed OnDeathKnockBackForce;
    public Fixed OnReviveKnockBackForce;        // pushes others away
    [Allowed(0, 600)] public Fixed ReviveDuration;              // for a revive after death; `LastStand` has the time to be helped up
    [Allowed(0, 600)] public Fixed ReviveRecoveryDuration;
    public Fixed ReviveRecoveryTimer;           // seconds left
    public Fixed ReviveTimer;                   // seconds left
    public Fixed VulnerabilityDuration;         // seconds left in which the next hit is critical
}

/// The chance to avoid a hit.
[Component]
public partial struct Dodge
{
    public Fixed InitialChances;   // percent, before skills
}

/// Begins the revive of an entity, dead or not. Practice targets stand up this way.
[Command(21, Sender.Anybody)]
public partial class CommandRevive
{
    public EntityHandle entityRef;
}

/// Kills a character outright.
[Command(45, Sender.Alone)]
public partial class UnaliveCommand
{
    public EntityHandle entity;
}

/// An entity died. Nothing of it is dropped or removed yet.
[Signal] public interface ISignalOnKilled { void OnKilled(Frame frame, EntityHandle character, EntityHandle killer); }

/// A dead entity begins to come back.
[Signal] public interface ISignalOnReviveStarted { void OnReviveStarted(Frame frame, EntityHandle character); }

/// A revived entity stands again. It is still recovering.
[Signal] public interface ISignalOnRevived { void OnRevived(Frame frame, EntityHandle character); }

/// The recovery after a revive is over.
[Signal] public interface ISignalOnRecoveredFromRevive { void OnRecoveredFromRevive(Frame frame, EntityHandle character); }

/// The next hit on the target is to be critical, if it comes within `duration`.
[Signal] public interface ISignalOnVulnerabilityApplied { void OnVulnerabilityApplied(Frame frame, EntityHandle target, Fixed duration); }

/// Skill-tree upgrades changed a character's greatest health, and filled it up.
[Event(47)] public partial class EventUpdateMaxHealth { public EntityHandle character; public Fixed maxHealth; }

/// A character died, by a hit, at the end of its last stand or by an execution.
[Event(51)]
public partial class EventKilled
{
    public EntityHandle character;
    public EntityHandle killer;
    public Bool32 HasActiveDefibrillator;
}

/// A player's character died by a hit.
[Event(52)] public partial class EventKilledPlayer { public EntityHandle character; public EntityHandle killer; }

/// A dead entity begins to come back.
[Event(53)] public partial class EventReviveStarted { public EntityHandle character; }

/// The revive is done, and the health restored.
[Event(54)] public partial class EventRevived { public EntityHandle character; }

/// The recovery after a revive is over.
[Event(55)] public partial class EventRecoveredFromRevive { public EntityHandle character; }

/// The target is vulnerable from now on.
[Event(56)] public partial class EventVulnerabilityApplied { public EntityHandle target; public Fixed Duration; }

/// No hit used the vulnerability in time.
[Event(57)] public partial class EventVulnerabilityEnded { public EntityHandle target; }

/// A hit used the vulnerability and became critical.
[Event(58)] public partial class EventVulnerabilityProc { public EntityHandle target; }

/// The source avoided a hit.
[Event(76)] public partial class EventDodged { public EntityHandle Source; }
