namespace Draskel.Simulation;

public sealed class AutomaticTurretSystem : SignalSystem;
