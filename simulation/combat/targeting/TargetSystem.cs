namespace Draskel.Simulation;

public sealed class TargetSystem : SignalSystem;
