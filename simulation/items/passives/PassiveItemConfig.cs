namespace Draskel.Simulation;

[AssetFolder("passives")]
public class PassiveItemConfig : ItemConfig;
