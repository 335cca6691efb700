namespace Draskel.Simulation;

[AssetFolder("dogs"), ByName]
public class DogConfig : ItemConfig;
