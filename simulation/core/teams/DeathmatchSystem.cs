namespace Draskel.Simulation;

public sealed class DeathmatchSystem : SignalSystem;
