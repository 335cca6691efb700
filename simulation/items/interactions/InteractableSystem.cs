namespace Draskel.Simulation;

public sealed class InteractableSystem : SignalSystem;
