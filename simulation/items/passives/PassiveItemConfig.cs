namespace Draskel.Simulation;

public class PassiveItemConfig : ItemConfig;
