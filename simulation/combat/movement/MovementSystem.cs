namespace Draskel.Simulation;

public sealed class MovementSystem : SignalSystem;
