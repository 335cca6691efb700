namespace Draskel.Simulation;

public sealed class InvisibilityAreaSystem : SignalSystem;
