namespace Draskel.Simulation;

public sealed class PlayerSystem : SignalSystem;
