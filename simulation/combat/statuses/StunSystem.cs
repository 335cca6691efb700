namespace Draskel.Simulation;

public sealed class StunSystem : SignalSystem;
