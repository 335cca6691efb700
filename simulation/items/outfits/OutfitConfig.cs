namespace Draskel.Simulation;

public class OutfitConfig : ItemConfig;
