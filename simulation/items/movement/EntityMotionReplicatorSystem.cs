namespace Draskel.Simulation;

public sealed class EntityMotionReplicatorSystem : SignalSystem;
