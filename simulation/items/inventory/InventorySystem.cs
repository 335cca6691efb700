namespace Draskel.Simulation;

public sealed class InventorySystem : SignalSystem;
