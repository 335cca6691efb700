namespace Draskel.Simulation;

public sealed class ExtractionSystem : SignalSystem;
