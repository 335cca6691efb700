namespace Draskel.Simulation;

[AssetFolder("areas/healing")]
public class HealingAreaConfig : Asset;
