namespace Draskel.Simulation;

public class MapConfig : Asset;
