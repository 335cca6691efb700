namespace Draskel.Simulation;

public class InteractableConfig : Asset;
