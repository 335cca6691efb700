namespace Draskel.Simulation;

[AssetFolder("projectiles")]
public class ProjectileConfig : Asset;
