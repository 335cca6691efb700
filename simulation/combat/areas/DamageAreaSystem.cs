namespace Draskel.Simulation;

public sealed class DamageAreaSystem : SignalSystem;
