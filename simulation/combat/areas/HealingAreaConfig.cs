namespace Draskel.Simulation;

public class HealingAreaConfig : Asset;
