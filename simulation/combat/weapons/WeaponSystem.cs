namespace Draskel.Simulation;

public sealed class WeaponSystem : SignalSystem;
