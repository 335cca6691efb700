namespace Draskel.Simulation;

public sealed class PlayerSpawnSystem : SignalSystem;
