namespace Draskel.Simulation;

public sealed class UtilsSystem : SignalSystem;
