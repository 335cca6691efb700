namespace Draskel.Simulation;

public sealed class InjectAssetSystem : SignalSystem;
