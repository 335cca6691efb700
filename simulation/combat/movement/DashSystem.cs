namespace Draskel.Simulation;

public sealed class DashSystem : SignalSystem;
