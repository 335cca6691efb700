namespace Draskel.Simulation;

public sealed class PassiveItemSystem : SignalSystem;
