namespace Draskel.Simulation;

public sealed class ArmorSystem : SignalSystem;
