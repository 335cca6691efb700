namespace Draskel.Simulation;

public sealed class EnemySpawningSystem : SignalSystem;
