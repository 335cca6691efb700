namespace Draskel.Simulation;

/// <summary>The fire, poisons and shock that hurt an entity bit by bit. There is one fire and one shock at a time; poisons add up.</summary>
[Component]
public partial struct DamageOverTime
{
    [WithoutRule] public Bool32 ImmuneToElectricityDots;
    [WithoutRule] public Bool32 ImmuneToFireDots;
    [WithoutRule] public Bool32 ImmuneToPoisonDots;
    public HeapList<DamageOverTimeInfo> PoisonDots;
    public Fixed ElapsedTimeSinceLastTick;
    public DamageOverTimeInfo ElectricityDot;
    public DamageOverTimeInfo FireDot;
}

[Record]
public partial struct DamageOverTimeInfo
{
    public Element Element;
    public ElementColor ElementColor;
    public int StartFrame;              // a tick of `frame.Clock`
    public int ValuePerSecond;
    public EntityHandle Source;
    public EntityHandle Target;
    public Fixed Duration;
    public Fixed LifeStealPercentage;   // of the damage, given to the source as health
}

/// <summary>Something sets an entity on fire, or poisons or shocks it.</summary>
[Signal] public interface ISignalOnDamageOverTime { void OnDamageOverTime(Frame frame, DamageOverTimeInfo damageOverTimeInfo); }

/// <summary>An entity begins to burn, or to suffer from poison or electricity.</summary>
[Event(66)] public partial class EventDamageOverTimeStarted { public Element Element; public EntityHandle Entity; }

/// <summary>An effect is over. When an entity goes down, dies or boards the helicopter, the event is also raised for effects that the entity didn't
/// have.</summary>
[Event(67)] public partial class EventDamageOverTimeEnded { public Element Element; public EntityHandle Entity; }
