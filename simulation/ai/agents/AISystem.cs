namespace Draskel.Simulation;

public sealed class AISystem : SignalSystem;
