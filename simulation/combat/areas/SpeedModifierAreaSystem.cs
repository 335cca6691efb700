namespace Draskel.Simulation;

public sealed class SpeedModifierAreaSystem : SignalSystem;
