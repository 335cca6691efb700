namespace Draskel.Simulation;

public sealed class DroneSystem : SignalSystem;
