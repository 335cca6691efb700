namespace Draskel.Simulation;

public sealed class DogSystem : SignalSystem;
