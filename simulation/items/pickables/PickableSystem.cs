namespace Draskel.Simulation;

public sealed class PickableSystem : SignalSystem;
