namespace Draskel.Simulation;

public sealed class KnockDownSystem : SignalSystem;
