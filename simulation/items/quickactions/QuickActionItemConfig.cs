namespace Draskel.Simulation;

public class QuickActionItemConfig : ItemConfig;
