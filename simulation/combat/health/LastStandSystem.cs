namespace Draskel.Simulation;

public sealed class LastStandSystem : SignalSystem;
