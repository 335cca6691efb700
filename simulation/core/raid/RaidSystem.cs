namespace Draskel.Simulation;

public sealed class RaidSystem : SignalSystem;
