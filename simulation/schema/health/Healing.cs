namespace Draskel.Simulation;

/// <summary>Health that comes back bit by bit.</summary>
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

/// <summary>One portion of health on its way to its target.</summary>
[Record, NotInPrototype]
public partial struct HealingInfo
{
    public int Value;
    public EntityHandle Source;
    public EntityHandle Target;
}

/// <summary>Something heals an entity.</summary>
[Signal] public interface ISignalOnHeal { void OnHeal(Frame frame, HealingInfo healingInfo); }

/// <summary>A heal filled the health up.</summary>
[Signal] public interface ISignalOnFullyHealed { void OnFullyHealed(Frame frame, EntityHandle character); }

/// <summary>A heal was applied.</summary>
[Event(48)] public partial class EventHealed { public HealingInfo HealingInfo; }

/// <summary>A heal filled the health up.</summary>
[Event(49)] public partial class EventFullyHealed { public EntityHandle Character; }

/// <summary>A heal over time begins.</summary>
[Event(59)] public partial class EventHealingOverTimeStarted { public HealingOverTime HealingOverTime; public EntityHandle Entity; }

/// <summary>The next portion of a heal over time was due.</summary>
[Event(60)] public partial class EventHealingOverTimeProgressed { public HealingOverTime HealingOverTime; public EntityHandle Entity; }

/// <summary>A heal over time is over, or its character went down.</summary>
[Event(61)] public partial class EventHealingOverTimeEnded { public HealingOverTime HealingOverTime; public EntityHandle Entity; }
