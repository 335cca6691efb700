namespace Draskel.Simulation;

public sealed class NPCSystem : SignalSystem;
