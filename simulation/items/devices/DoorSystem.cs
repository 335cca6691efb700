namespace Draskel.Simulation;

public sealed class DoorSystem : SignalSystem;
