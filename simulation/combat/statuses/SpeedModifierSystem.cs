namespace Draskel.Simulation;

public sealed class SpeedModifierSystem : SignalSystem;
