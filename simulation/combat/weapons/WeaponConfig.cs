namespace Draskel.Simulation;

[AssetFolder("weapons")]
public class WeaponConfig : ItemConfig;
