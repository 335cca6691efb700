namespace Draskel.Simulation;

public sealed class KnockBackSystem : SignalSystem;
