namespace Draskel.Simulation;

public class PickableConfig : Asset;
