namespace Draskel.Simulation;

public sealed class MapLeaderSystem : SignalSystem;
