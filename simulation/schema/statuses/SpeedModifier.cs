namespace Draskel.Simulation;

/// All that makes an entity faster or slower at the moment.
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
    public QString64 ID;     // what it comes from; empty for areas
}

/// Something changes an entity's speed for a while.
[Signal] public interface ISignalOnSpeedModifierApplied { void OnSpeedModifierApplied(Frame frame, SpeedModifierInfo speedModifierInfo); }

/// One change of speed is over.
[Signal] public interface ISignalOnSpeedModifierRemoved { void OnSpeedModifierRemoved(Frame frame, SpeedModifierInfo speedModifierInfo); }

/// An entity's speed changes.
[Event(28)] public partial class EventSpeedModifierStarted { public EntityHandle Entity; public SpeedModifierInfo SpeedModifierInfo; }

/// One change of speed ran out.
[Event(29)] public partial class EventSpeedModifierEnded { public EntityHandle Entity; public SpeedModifierInfo SpeedModifierInfo; }
