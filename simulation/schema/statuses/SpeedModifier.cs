namespace Draskel.Simulation;

/// <summary>The passing effects that make an entity faster or slower. Its equipment and skills aren't among them.</summary>
[Component]
public partial struct SpeedModifier
{
    [Most(200)] public HeapList<SpeedModifierInfo> Modifiers;
}

[Record]
public partial struct SpeedModifierInfo
{
    public int StartFrame;   // a tick of `frame.Clock`
    public EntityHandle Source;
    public EntityHandle Target;
    private readonly int _gap;
    public Fixed Duration;
    public Fixed FlatValueModifier;
    public Fixed PercentValueModifier;
    public QString64 Id;     // what it comes from; empty for areas
}

/// <summary>Something changes an entity's speed for a while.</summary>
[Signal] public interface ISignalOnSpeedModifierApplied { void OnSpeedModifierApplied(Frame frame, SpeedModifierInfo speedModifierInfo); }

/// <summary>One change of speed is over.</summary>
[Signal] public interface ISignalOnSpeedModifierRemoved { void OnSpeedModifierRemoved(Frame frame, SpeedModifierInfo speedModifierInfo); }

/// <summary>An entity's speed changes.</summary>
[Event(28)] public partial class EventSpeedModifierStarted { public EntityHandle Entity; public SpeedModifierInfo SpeedModifierInfo; }

/// <summary>One change of speed ran out.</summary>
[Event(29)] public partial class EventSpeedModifierEnded { public EntityHandle Entity; public SpeedModifierInfo SpeedModifierInfo; }
