namespace Draskel.Simulation;

[AssetFolder("map-rules")]
public class MapConfig : Asset;
