namespace Draskel.Simulation;

public sealed class PerkSystem : SignalSystem;
