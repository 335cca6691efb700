namespace Draskel.Simulation;

public sealed class BarkingSystem : SignalSystem;
