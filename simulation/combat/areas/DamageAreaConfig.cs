namespace Draskel.Simulation;

[AssetFolder("areas/damage")]
public class DamageAreaConfig : Asset;
