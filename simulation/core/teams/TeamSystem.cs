namespace Draskel.Simulation;

public sealed class TeamSystem : SignalSystem;
