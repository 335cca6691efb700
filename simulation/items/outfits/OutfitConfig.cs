namespace Draskel.Simulation;

[AssetFolder("outfits")]
public class OutfitConfig : ItemConfig;
