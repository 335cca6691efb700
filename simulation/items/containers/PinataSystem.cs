namespace Draskel.Simulation;

public sealed class PinataSystem : SignalSystem;
