namespace Draskel.Simulation;

public sealed class ProjectileSystem : SignalSystem;
