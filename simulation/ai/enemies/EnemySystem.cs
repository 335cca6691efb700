namespace Draskel.Simulation;

public sealed class EnemySystem : SignalSystem;
