namespace Draskel.Simulation;

public sealed class ExecutionSystem : SignalSystem;
