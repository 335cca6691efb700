namespace Draskel.Simulation;

[AssetFolder("armor")]
public class ArmorConfig : ItemConfig;
