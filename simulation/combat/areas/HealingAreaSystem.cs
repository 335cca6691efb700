namespace Draskel.Simulation;

public sealed class HealingAreaSystem : SignalSystem;
