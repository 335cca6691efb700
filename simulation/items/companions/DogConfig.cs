namespace Draskel.Simulation;

[AssetFolder("dogs")]
public class DogConfig : ItemConfig;
