namespace Draskel.Simulation;

public sealed class MineSystem : SignalSystem;
