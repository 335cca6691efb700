namespace Draskel.Simulation;

[AssetFolder("enemies")]
public class EnemyConfig : Asset;
