namespace Draskel.Simulation;

public sealed class ScoreSystem : SignalSystem;
