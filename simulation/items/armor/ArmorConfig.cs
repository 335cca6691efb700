namespace Draskel.Simulation;

public class ArmorConfig : ItemConfig;
