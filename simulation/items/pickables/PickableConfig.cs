namespace Draskel.Simulation;

[AssetFolder("pickables")]
public class PickableConfig : Asset;
