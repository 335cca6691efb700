namespace Draskel.Simulation;

public sealed class HealthSystem : SignalSystem;
