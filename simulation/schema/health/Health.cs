namespace Draskel.Simulation;

/// <summary>The health of an entity that can be hurt.</summary>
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

/// <summary>The chance to avoid a hit.</summary>
[Component]
public partial struct Dodge
{
    public Fixed InitialChances;   // percent, before skills
}

/// <summary>Begins the revive of an entity, dead or not. In a session for several players this works only for practice targets, which stand up this
/// way.</summary>
[Command(21, Sender.Anybody)]
public partial class CommandRevive
{
    public EntityHandle EntityRef;
}

/// <summary>Hits a character for all of its health. For testers.</summary>
[Command(45, Sender.Alone)]
public partial class UnaliveCommand
{
    public EntityHandle Entity;
}

/// <summary>An entity died. Earlier handlers may already have dropped its items, or have removed the entity.</summary>
[Signal] public interface ISignalOnKilled { void OnKilled(Frame frame, EntityHandle character, EntityHandle killer); }

/// <summary>The revive of an entity begins.</summary>
[Signal] public interface ISignalOnReviveStarted { void OnReviveStarted(Frame frame, EntityHandle character); }

/// <summary>A revived entity stands again. It is still recovering.</summary>
[Signal] public interface ISignalOnRevived { void OnRevived(Frame frame, EntityHandle character); }

/// <summary>The recovery after a revive is over.</summary>
[Signal] public interface ISignalOnRecoveredFromRevive { void OnRecoveredFromRevive(Frame frame, EntityHandle character); }

/// <summary>The next hit on the target is to be critical, if it comes within <c>duration</c>.</summary>
[Signal] public interface ISignalOnVulnerabilityApplied { void OnVulnerabilityApplied(Frame frame, EntityHandle target, Fixed duration); }

/// <summary>A character's skills were applied, and its health was filled up to <c>MaxHealth</c>.</summary>
[Event(47)] public partial class EventUpdateMaxHealth { public EntityHandle Character; public Fixed MaxHealth; }

/// <summary>An entity died.</summary>
[Event(51)]
public partial class EventKilled
{
    public EntityHandle Character;
    public EntityHandle Killer;
    public Bool32 HasActiveDefibrillator;
}

/// <summary>A player's or bot's character died by a hit.</summary>
[Event(52)] public partial class EventKilledPlayer { public EntityHandle Character; public EntityHandle Killer; }

/// <summary>The revive of an entity begins.</summary>
[Event(53)] public partial class EventReviveStarted { public EntityHandle Character; }

/// <summary>An entity was revived, and has its full health again.</summary>
[Event(54)] public partial class EventRevived { public EntityHandle Character; }

/// <summary>The recovery after a revive is over.</summary>
[Event(55)] public partial class EventRecoveredFromRevive { public EntityHandle Character; }

/// <summary>From now on, the next hit on the target is critical, if it comes in time. Not raised again while the target is still vulnerable.</summary>
[Event(56)] public partial class EventVulnerabilityApplied { public EntityHandle Target; public Fixed Duration; }

/// <summary>The target is no longer vulnerable, because no hit came in time.</summary>
[Event(57)] public partial class EventVulnerabilityEnded { public EntityHandle Target; }

/// <summary>A hit used the vulnerability and became critical.</summary>
[Event(58)] public partial class EventVulnerabilityProc { public EntityHandle Target; }

/// <summary>An entity avoided a hit. <c>Source</c>: this entity, not the attacker.</summary>
[Event(76)] public partial class EventDodged { public EntityHandle Source; }
