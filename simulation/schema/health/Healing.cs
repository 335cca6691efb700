namespace Draskel.Simulation;

/// Health that comes back bit by bit.
[Component]
public partial struct HealingOverTime
{
    public int ValuePerTick;
    public Bool32 IsPlaying;
    public Bool32 Prewarm;   // the first portion comes at once
    private readonly int _gap;
    public Fixed Duration;
    public Fixed ElapsedTimeSinceLastTick;
    public Fixed TickRate;   // portions a second
    public Fixed TotalElapsedTime;
}

/// One portion of health on its way to its target.
[Record, NotInPrototype]
public partial struct HealingInfo
{
    public int Value;
    public EntityHandle Source;
    public EntityHandle Target;
}

/// Something heals an entity.
[Signal] public interface ISignalOnHeal { void OnHeal(Frame frame, HealingInfo healingInfo); }

/// A heal filled the health up.
[Signal] public interface ISignalOnFullyHealed { void OnFullyHealed(Frame frame, EntityHandle character); }

/// A heal was applied.
[Event(48)] public partial class EventHealed { public HealingInfo healingInfo; }

/// A heal filled the health up.
[Event(49)] public partial class EventFullyHealed { public EntityHandle character; }

/// A heal over time begins.
[Event(59)] public partial class EventHealingOverTimeStarted { public HealingOverTime HealingOverTime; public EntityHandle Entity; }

/// A heal over time went on by a tick.
[Event(60)] public partial class EventHealingOverTimeProgressed { public HealingOverTime HealingOverTime; public EntityHandle Entity; }

/// A heal over time is over, or its character went down.
[Event(61)] public partial class EventHealingOverTimeEnded { public HealingOverTime HealingOverTime; public EntityHandle Entity; }
