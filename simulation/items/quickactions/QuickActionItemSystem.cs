namespace Draskel.Simulation;

public sealed class QuickActionItemSystem : SignalSystem;
