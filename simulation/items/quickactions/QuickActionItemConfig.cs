namespace Draskel.Simulation;

[AssetFolder("quick-actions")]
public class QuickActionItemConfig : ItemConfig;
