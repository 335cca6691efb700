namespace Draskel.Simulation;

public sealed class ExplosiveBarrelSystem : SignalSystem;
